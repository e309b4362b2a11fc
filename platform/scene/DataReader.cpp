/*
 * Fills C++ values of described types from JSON and throws with the position in the file as soon
 * as something doesn't fit. ReadValue() is the centre: it offers the value to the special
 * function, then picks a reader by the kind of the type, and the readers for lists, dictionaries,
 * records and pointers call it again for what they contain. Targets are untyped addresses, so the
 * Type passed along has to match what lies there. A failure doesn't undo what was read before it.
 */
#include "platform/scene/DataReader.h"

#include <limits>
#include <nlohmann/json.hpp>
#include <utility>

#include "platform/core/Math.h"
#include "platform/core/Text.h"

namespace platform {
namespace {

/// A type that files give as a list of numbers, such as [x, y, z], and how many numbers it may have.
struct FloatRow {
    const Type& type;
    size_t least, most;
};

// Compares addresses, which works because TypeOf() gives the same Type object for a type each
// time. Returns null for a type that isn't in the table.
const FloatRow* FindFloatRow(const Type& type) {
    static const FloatRow rows[] = {
        {TypeOf<Vector2>(), 2, 2}, {TypeOf<Vector3>(), 3, 3}, {TypeOf<Vector4>(), 4, 4},
        {TypeOf<Color>(), 3, 4},   {TypeOf<Rect>(), 4, 4},
    };
    auto found = std::ranges::find_if(rows, [&](const FloatRow& row) { return &row.type == &type; });
    return found == std::end(rows) ? nullptr : found;
}

std::string Shortened(const Json& value) {
    // The limit counts the bytes of the dumped JSON, quotes included: a plain text of 38
    // characters is still shown, one of 39 becomes "a long text".
    constexpr size_t most = 40;
    if (value.is_object()) return "an object";
    if (value.is_array()) return "a list of " + std::to_string(value.size());
    // The replace handler keeps dump() from throwing on invalid UTF-8, which would hide the
    // message being built.
    auto text = value.dump(-1, ' ', false, Json::error_handler_t::replace);
    return text.size() <= most ? text : "a long text";
}

}  // namespace

void DataReader::Expect(std::string_view expected, const Json& found) const {
    position.Refuse(std::string(expected) + " is expected here, not " + Shortened(found) + ".");
}

void DataReader::AllowOnly(const Json& from, std::initializer_list<std::string_view> keys) const {
    if (!from.is_object()) Expect("An object", from);
    for (auto& [key, value] : from.items()) {
        if (std::ranges::find(keys, key) == keys.end()) position.Refuse("There is no '" + key + "'.");
    }
}

bool DataReader::ReadMember(const Json& from, const char* key, const Type& type, void* into) {
    auto member = from.find(key);
    if (member == from.end()) return false;
    FilePosition::Step step(position, ", ", key);
    ReadValue(type, *member, into);
    return true;
}

// Fields that the JSON leaves out keep the value they have in the object. A key without a field is
// refused instead of skipped, so a misspelt name is noticed.
void DataReader::ReadFields(const Type& type, const Json& from, void* object) {
    if (!from.is_object()) Expect("An object with fields", from);
    for (auto& [key, value] : from.items()) {
        auto field = type.FindField(key);
        if (!field) position.Refuse(type.FullName() + " has no field '" + key + "'.");
        FilePosition::Step step(position, ", ", key);
        ReadValue(field->FieldType(), value, field->In(object));
    }
}

void DataReader::ReadValue(const Type& type, const Json& from, void* at) {
    if (special(type, from, at)) return;
    if (&type == &TypeOf<Value>()) return ReadAnything(from, *static_cast<Value*>(at));
    auto& access = type.Access();
    switch (type.Kind()) {
        case TypeKind::Boolean:
            if (!from.is_boolean()) Expect("true or false", from);
            *static_cast<bool*>(at) = from.get<bool>();
            break;
        case TypeKind::String:
            ReadText(type, from, at);
            break;
        case TypeKind::Char:
            ReadCharacter(from, at);
            break;
        case TypeKind::Enum:
            ReadEnum(type, from, at);
            break;
        case TypeKind::Record:
            ReadRecord(type, from, at);
            break;
        case TypeKind::List:
        case TypeKind::Array:
            ReadList(type, from, at);
            break;
        case TypeKind::Dictionary:
            ReadMap(type, from, at);
            break;
        case TypeKind::Pointer:
            ReadPointer(type, from, at);
            break;
        case TypeKind::Nullable:
            // A value has to exist before it can be read into, so one is created first and then
            // filled where it lies.
            access.setTarget(at, from.is_null() ? nullptr : type.Element()->Create());
            if (!from.is_null()) ReadValue(*type.Element(), from, access.target(at));
            break;
        default:
            ReadNumber(type, from, at);
    }
}

/// Reads into a field that can hold any type: the JSON value determines which.
void DataReader::ReadAnything(const Json& from, Value& into) {
    auto read = [&]<class T>(T value) {
        ReadValue(TypeOf<T>(), from, &value);
        into = value;
    };
    if (from.is_null()) {
        into = {};
    } else if (from.is_boolean()) {
        read(false);
    } else if (from.is_string()) {
        read(std::string());
    } else if (from.is_number_integer()) {
        // The test for whole numbers has to come before is_number(), which is true for them as
        // well. So 3 becomes an int32_t and 3.5 a float, while 3000000000 is refused because it
        // doesn't fit an int32_t.
        read(int32_t(0));
    } else if (from.is_number()) {
        read(0.0f);
    } else {
        Expect("A number, a text, true, false or null", from);
    }
}

void DataReader::ReadNumber(const Type& type, const Json& from, void* at) {
    switch (type.Kind()) {
        case TypeKind::SByte:
            return ReadInteger<int8_t>(from, at);
        case TypeKind::Byte:
            return ReadInteger<uint8_t>(from, at);
        case TypeKind::Int16:
            return ReadInteger<int16_t>(from, at);
        case TypeKind::UInt16:
            return ReadInteger<uint16_t>(from, at);
        case TypeKind::Int32:
            return ReadInteger<int32_t>(from, at);
        case TypeKind::UInt32:
            return ReadInteger<uint32_t>(from, at);
        case TypeKind::Int64:
            return ReadInteger<int64_t>(from, at);
        case TypeKind::UInt64:
            return ReadInteger<uint64_t>(from, at);
        case TypeKind::Single:
            *static_cast<float*>(at) = static_cast<float>(ReadReal(from, std::numeric_limits<float>::max()));
            return;
        case TypeKind::Double:
            *static_cast<double*>(at) = ReadReal(from, std::numeric_limits<double>::max());
            return;
        default:
            position.Refuse("A value of type '" + type.FullName() + "' cannot stand in a file.");
    }
}

template <class T>
void DataReader::ReadInteger(const Json& from, void* at) {
    // The JSON parser keeps non-negative whole numbers as unsigned and negative ones as signed.
    // Each is compared in its own form, because a large uint64_t read as int64_t would turn
    // negative. For int8_t, -128 fits and 200 doesn't; 2.0 is refused because it is stored as a
    // real number.
    auto fits = from.is_number_unsigned() ? std::in_range<T>(from.get<uint64_t>())
                                          : from.is_number_integer() && std::in_range<T>(from.get<int64_t>());
    if (!fits) {
        Expect("A whole number from " + std::to_string(std::numeric_limits<T>::min()) + " to " +
                   std::to_string(std::numeric_limits<T>::max()),
               from);
    }
    *static_cast<T*>(at) = from.get<T>();
}

double DataReader::ReadReal(const Json& from, double most) {
    // Whole numbers are accepted too. The limit refuses a number such as 1e39 for a float, which a
    // double can hold but a float can't.
    if (!from.is_number() || std::abs(from.get<double>()) > most) Expect("A number", from);
    return from.get<double>();
}

void DataReader::ReadText(const Type& type, const Json& from, void* at) {
    if (type.IsNullable() && from.is_null()) {
        static_cast<std::optional<std::string>*>(at)->reset();
        return;
    }
    if (!from.is_string()) Expect("A text", from);
    if (type.IsNullable()) {
        *static_cast<std::optional<std::string>*>(at) = from.get<std::string>();
    } else {
        *static_cast<std::string*>(at) = from.get<std::string>();
    }
}

void DataReader::ReadCharacter(const Json& from, void* at) {
    // Counts UTF-16 units, since the target is a single char16_t. An emoji that takes two units is
    // refused, as is anything that isn't a text.
    auto units = from.is_string() ? ToUtf16(from.get<std::string>()) : std::u16string();
    if (units.size() != 1) Expect("A text of one character", from);
    *static_cast<char16_t*>(at) = units[0];
}

void DataReader::ReadEnum(const Type& type, const Json& from, void* at) {
    auto rows = type.Rows();
    auto name = from.is_string() ? from.get<std::string>() : "";
    auto row = std::ranges::find(rows, name, &EnumRow::name);
    if (row == rows.end()) {
        std::string names;
        for (auto& known : rows) names += (names.empty() ? "" : ", ") + known.name;
        Expect("One of " + names, from);
    }
    type.Access().enumWrite(at, row->value);
}

void DataReader::ReadRecord(const Type& type, const Json& from, void* at) {
    // Types written as rows of numbers are tried first. Any other record needs described fields,
    // because an empty object would otherwise pass as a value for it.
    if (ReadFloats(type, from, at)) return;
    if (type.Fields().empty())
        position.Refuse("A value of type '" + type.FullName() + "' cannot stand in a file.");
    ReadFields(type, from, at);
}

bool DataReader::ReadFloats(const Type& type, const Json& from, void* at) {
    auto isRotation = &type == &TypeOf<Quaternion>();
    // A rotation is written as three Euler angles, so it borrows the row of Vector3 and is
    // converted to a quaternion below.
    auto row = FindFloatRow(isRotation ? TypeOf<Vector3>() : type);
    if (!row) return false;
    if (!from.is_array() || from.size() < row->least || from.size() > row->most) {
        auto count = std::to_string(row->least);
        if (row->most > row->least) count += " or " + std::to_string(row->most);
        Expect("A list of " + count + " numbers", from);
    }
    float values[4];
    for (size_t i = 0; i < from.size(); ++i) ReadNumber(TypeOf<float>(), from[i], &values[i]);
    if (isRotation) {
        *static_cast<Quaternion*>(at) = Quaternion::FromEuler({values[0], values[1], values[2]});
    } else {
        // Treats the target as consecutive floats, so the types in the table need their numbers in
        // file order from the start. A Color given as three numbers keeps the fourth value it
        // already had.
        std::copy_n(values, from.size(), static_cast<float*>(at));
    }
    return true;
}

void DataReader::ReadList(const Type& type, const Json& from, void* at) {
    auto& access = type.Access();
    if (!from.is_array()) Expect("A list", from);
    if (type.Kind() == TypeKind::Array && type.ArrayRank() == 1) {
        size_t length = from.size();
        access.arrayReset(at, {&length, 1});
    } else if (access.listResize) {
        // Emptying the list first drops the old elements, which would otherwise keep their values
        // in fields that the JSON doesn't mention. The full size is set before the first element
        // is read, so no later resizing can move elements that are already filled.
        access.listResize(at, 0);
        access.listResize(at, from.size());
    } else {
        position.Refuse("A value of type '" + type.FullName() + "' cannot stand in a file.");
    }
    for (size_t i = 0; i < from.size(); ++i) {
        FilePosition::Step step(position, "[", std::to_string(i) + "]");
        ReadValue(*type.Element(), from[i], access.listAt(at, i));
    }
}

void DataReader::ReadMap(const Type& type, const Json& from, void* at) {
    if (!from.is_object()) Expect("An object with keys and values", from);
    auto& access = type.Access();
    auto& keyType = *type.Key();
    // JSON keys are texts. Unless the key type is a text or an enum, the name is parsed as JSON of
    // its own, so "7" becomes the number 7. A name that can't be parsed gives a discarded value
    // instead of a parser exception, and the key's reader then refuses it with the position.
    auto isNumber = keyType.Kind() != TypeKind::String && keyType.Kind() != TypeKind::Enum;
    std::vector<std::pair<std::shared_ptr<void>, const Json*>> entries;
    // Destroying and constructing again empties the dictionary, so that old entries don't remain
    // beside those from the file.
    access.destroy(at);
    access.construct(at);
    for (auto& [name, value] : from.items()) {
        auto key = keyType.Create();
        ReadValue(keyType, isNumber ? Json::parse(name, nullptr, false) : Json(name), key.get());
        access.mapInsert(at, key.get());
        entries.emplace_back(std::move(key), &value);
    }
    // Read the values only after all keys are inserted: inserting moves the values in memory, and references
    // are filled in later by address.
    for (auto& [key, value] : entries) {
        FilePosition::Step step(position, ", ", "a value");
        ReadValue(*type.Element(), *value, access.mapFind(at, key.get()));
    }
}

void DataReader::ReadPointer(const Type& type, const Json& from, void* at) {
    if (from.is_null()) return type.Access().setTarget(at, nullptr);
    auto actual = type.Element();
    auto given = from.is_object() ? from.find("$type") : from.end();
    Json withoutType;
    if (given != from.end()) {
        auto name = given->is_string() ? given->get<std::string>() : "";
        actual = TypeRegistry::Instance().FindIncludingFormerNames(name);
        if (!actual || !actual->IsAssignableTo(*type.Element()))
            Expect("A " + type.Element()->FullName(), *given);
        withoutType = from;
        // ReadFields() would refuse this key as an unknown field. The JSON is copied just for this
        // case, since the original can't be changed.
        withoutType.erase("$type");
    }
    if (!actual->CanCreate()) position.Refuse("A '" + actual->FullName() + "' cannot be made from a file.");
    // The object is filled before the pointer is set, so a refused value leaves the pointer as it
    // was. Cast() then gives the address of the declared type's part, which can differ from the
    // address of the whole object if the actual type is derived from it.
    auto target = actual->Create();
    ReadValue(*actual, given != from.end() ? withoutType : from, target.get());
    type.Access().setTarget(at, {target, actual->Cast(target.get(), *type.Element())});
}

}  // namespace platform
