/*
 * Writes a value as JSON by appending to a single string. JsonShape tells which form a type takes;
 * JsonWriter branches on it and calls itself for members, items and pointer targets until it
 * reaches scalars, which JsonScalar converts. If the root object is a generic data provider,
 * generic members and some missing objects are handed to GenericDataWriter instead. That writer
 * needs to know where the value stands, so JsonWriter extends a path on the way down and shortens
 * it on the way back.
 */
#include "sdk/json/JsonSerializer.h"

#include <algorithm>

#include "platform/core/Array.h"
#include "platform/core/TypeOf.h"
#include "sdk/json/GenericDataWriter.h"
#include "sdk/json/JsonParser.h"
#include "sdk/json/JsonScalar.h"
#include "sdk/json/JsonShape.h"
#include "sdk/json/JsonUtility.h"
#include "sdk/log/Log.h"

namespace Veltrane::Serialization {
namespace {

using Form = JsonShape::Form;
using Member = JsonShape::Member;

// Serves a single root, since `provider` and `path` belong to it. The text and the arguments are
// held by reference and must outlive the writer.
class JsonWriter {
public:
    JsonWriter(std::string& json, const JsonSerializationArgs& args) : json(json), args(args) {}

    void WriteRoot(const JsonShape& declared, const void* value) {
        // A pointer is followed first, so that the object behind it can be examined as a provider
        // below. In both cases the object's actual class decides what is written, not the declared
        // one.
        auto [shape, object] =
            declared.TypeForm() == Form::Pointer ? Target(declared, value) : declared.MostDerived(value);
        if (object && shape->Type().IsAssignableTo(TypeOf<IGenericDataProvider>())) {
            // This must be set before writing starts, because IsWritten(), WriteMissing() and
            // Deeper depend on it. Only the root is asked; a provider further down doesn't replace
            // it. Cast() is needed because the interface can lie at another address than the
            // object itself.
            provider = static_cast<IGenericDataProvider*>(
                shape->Type().Cast(const_cast<void*>(object), TypeOf<IGenericDataProvider>()));
        }
        object ? Write(*shape, object, nullptr) : void(json += "null");
    }

private:
    /// `member` is null for the root, for list items and for dictionary values.
    void Write(const JsonShape& shape, const void* value, const Member* member) {
        switch (shape.TypeForm()) {
            case Form::Text:
                JsonUtility::AppendQuoted(json, *static_cast<const std::string*>(value));
                return;
            case Form::NullableText: {
                auto& text = *static_cast<const NullableString*>(value);
                text ? JsonUtility::AppendQuoted(json, *text) : void(json += "null");
                return;
            }
            case Form::Enum:
                // Written as a bare number unless the type or this member asks for text. List
                // items and dictionary values have no member, so for them only the type's setting
                // counts.
                if (!shape.IsText() && !(member && member->isText)) {
                    json += NumberText(JsonScalar::EnumNumber(shape.Type(), value));
                    return;
                }
                WriteQuoted(shape, value);
                return;
            case Form::DateTime:
            case Form::TimeSpan:
                WriteQuoted(shape, value);
                return;
            case Form::Anything:
                WriteAnything(*static_cast<const Value*>(value), member);
                return;
            case Form::List:
                WriteItems(shape, value, member);
                return;
            case Form::Array:
                WriteArray(shape, value);
                return;
            case Form::Dictionary:
                WriteEntries(shape, value, member);
                return;
            case Form::Pointer:
            case Form::Nullable:
                // The member goes along to the target, so its settings still apply behind a
                // pointer or nullable.
                WriteTarget(shape, value, member);
                return;
            case Form::Tree:
                JsonParser::AppendTree(json, *static_cast<const PropertyTree*>(value));
                return;
            case Form::Custom:
                WriteCustom(shape, value);
                return;
            case Form::Object:
                WriteObject(shape, value, member);
                return;
            case Form::Nothing:
                Log::ErrorFormat("Unable to parse object {0} of type {1} with key {2}", shape.Type().Name(),
                                 shape.Type().FullName(), member ? member->field->Name() : "");
                // A key or comma may already stand in the text, so some value has to follow to
                // keep the JSON well formed.
                json += "null";
                return;
            default:
                // A member marked as text puts numbers and booleans in quotes: 5 becomes "5".
                if (member && member->isText) {
                    WriteQuoted(shape, value);
                } else {
                    JsonScalar::Append(json, shape, value);
                }
        }
    }

    /// Appends a name to `path` while a nested value is written. The destructor removes the name.
    class Deeper {
    public:
        Deeper(JsonWriter& writer, const Member* member)
            : Deeper(writer, member ? std::string_view(member->field->Name()) : std::string_view()) {}
        Deeper(JsonWriter& writer, std::string_view name) : path(writer.path), size(path.size()) {
            // With the path "sounds" and the name "0", the path becomes "sounds/0" and is cut back
            // to 6 characters afterwards. Without a provider or a name it stays as it is, and the
            // destructor changes nothing.
            if (!writer.provider || name.empty()) return;
            if (!path.empty()) path += '/';
            path += name;
        }
        ~Deeper() { path.resize(size); }

    private:
        // Must stay declared before `size`, whose initializer reads it: members are initialized in
        // the order of their declaration.
        std::string& path;
        size_t size;
    };

    void WriteQuoted(const JsonShape& shape, const void* value) {
        json += '"';
        JsonScalar::Append(json, shape, value);
        json += '"';
    }

    void WriteAnything(const Value& value, const Member* member) {
        if (value.IsNull()) {
            json += "null";
        } else {
            // The shape comes from the type that the Value holds at the moment, not from a
            // declared one.
            Write(JsonShape::Of(*value.Type()), value.Data(), member);
        }
    }

    static JsonShape::Actual Target(const JsonShape& pointer, const void* value) {
        return pointer.Element().MostDerived(pointer.Type().Access().target(value));
    }

    void WriteTarget(const JsonShape& pointer, const void* value, const Member* member) {
        auto [shape, object] = Target(pointer, value);
        if (!object) return WriteMissing(*shape, member);
        // Warns about an item known only by its interface when nothing in the JSON will name its
        // class. IsFirstLoss() stands last so that it is called only if the other conditions hold.
        if (!member && pointer.Element().Type().IsInterface() && !shape->NamesType() &&
            pointer.IsFirstLoss()) {
            Log::WarningFormat(
                "Objects in a collection of '{0}' are written without their types, and so can't be read "
                "back: mark '{1}' with EncodeInstanceTypeToJson.",
                pointer.Element().Type().FullName(), shape->Type().FullName());
        }
        Write(*shape, object, member);
    }

    // Handles a null pointer. With a provider, a missing object that belongs to a member is
    // written from the generic data; list items, dictionary values, arrays and scalars become
    // null.
    void WriteMissing(const JsonShape& shape, const Member* member) {
        if (!provider || !member || shape.TypeForm() == Form::Array || shape.IsScalar()) {
            json += "null";
            return;
        }
        // The path must already include this member when GenericDataWriter receives it.
        Deeper deeper(*this, member);
        GenericDataWriter(json, *provider, args).WriteValue(nullptr, shape, {*member}, path);
    }

    // The object delivers its own tree, and a null tree is written as null. The static_cast below
    // relies on Cast() having returned the address of exactly this interface.
    void WriteCustom(const JsonShape& shape, const void* value) {
        auto self = shape.Type().Cast(const_cast<void*>(value), TypeOf<ICustomJsonSerialization>());
        auto tree = static_cast<const ICustomJsonSerialization*>(self)->Serialize();
        tree ? JsonParser::AppendTree(json, *tree) : void(json += "null");
    }

    // Writing objects

    void WriteObject(const JsonShape& shape, const void* value, const Member* member) {
        shape.WarnIfNothingIsStored();
        Deeper deeper(*this, member);
        json += '{';
        bool isFirst = true;
        // The type's name takes the first place in the object, so the first member after it needs
        // a comma.
        if (shape.NamesType() || (member && member->namesType)) {
            json.append("\"").append(EncodedTypeKey).append("\":");
            JsonUtility::AppendQuoted(json, shape.StoredName());
            isFirst = false;
        }
        for (auto& each : shape.Members()) {
            // This check has to come before the comma: if the second of three members is left out,
            // the other two are still separated by a single comma.
            if (!IsWritten(each)) continue;
            if (!isFirst) json += ',';
            isFirst = false;
            // The prepared key includes everything up to the value, which follows directly.
            json += each.openedKey;
            // The value comes from the provider, and the object's own field isn't read. `provider`
            // can't be null here, because IsWritten() has refused generic members without one.
            if (each.isGeneric) {
                Deeper deeper(*this, &each);
                GenericDataWriter(json, *provider, args).WriteValue(nullptr, *each.shape, {each}, path);
            } else {
                Write(*each.shape, each.field->In(value), &each);
            }
        }
        json += '}';
    }

    bool IsWritten(const Member& member) const {
        // Comes first so that a member the arguments skip doesn't cause the error below.
        if (args.Skips(member.field->Markers())) return false;
        if (!member.isGeneric || provider) return true;
        Log::ErrorFormat("Could not serialize generic data of the {0}", member.field->Name());
        return false;
    }

    // Writing collections. The items of lists and arrays are contiguous in memory, so a pointer to the first
    // one is enough to reach all of them.

    void WriteItems(const JsonShape& shape, const void* list, const Member* member) {
        Deeper deeper(*this, member);
        auto& access = shape.Type().Access();
        auto count = access.listSize(list);
        json += '[';
        // An empty list has no first item to ask for.
        auto item =
            count ? static_cast<const std::byte*>(access.listAt(const_cast<void*>(list), 0)) : nullptr;
        for (size_t i = 0; i < count; ++i, item += shape.Element().Type().Size()) {
            if (i > 0) json += ',';
            // The index is turned into text only if there is a provider, as Deeper would ignore it
            // otherwise. Deeper copies the text into the path, so it needn't last beyond that
            // line.
            if (provider) {
                Deeper deeper(*this, NumberText(i));
                Write(shape.Element(), item, nullptr);
            } else {
                Write(shape.Element(), item, nullptr);
            }
        }
        json += ']';
    }

    void WriteArray(const JsonShape& shape, const void* array) {
        auto& access = shape.Type().Access();
        // An array without items is [] whatever its number of dimensions. WriteRows() is reached
        // only if there is a first item.
        if (access.listSize(array) == 0) {
            json += "[]";
            return;
        }
        auto item = static_cast<const std::byte*>(access.listAt(const_cast<void*>(array), 0));
        WriteRows(shape.Element(), access.arrayLengths(array), item);
    }

    // Writes one dimension and calls itself for the rest. `item` is a reference so that all rows
    // share one position: with lengths 2 and 3, the first row moves it past three items and the
    // second row starts at the fourth. `lengths` must not be empty.
    void WriteRows(const JsonShape& element, std::span<const size_t> lengths, const std::byte*& item) {
        json += '[';
        for (size_t i = 0; i < lengths[0]; ++i) {
            if (i > 0) json += ',';
            if (lengths.size() > 1) {
                WriteRows(element, lengths.subspan(1), item);
            } else {
                Write(element, item, nullptr);
                item += element.Type().Size();
            }
        }
        json += ']';
    }

    void WriteEntries(const JsonShape& shape, const void* map, const Member* member) {
        auto& keyShape = shape.Key();
        auto kind = keyShape.Type().Kind();
        // JSON keys are strings, so only types with a simple text form are accepted. For others
        // the whole dictionary becomes null.
        if (!keyShape.Type().IsPrimitive() && kind != TypeKind::Enum && kind != TypeKind::String) {
            Log::ErrorFormat("Type {0} can't be used as a key in serialized dictionary!",
                             keyShape.Type().FullName());
            json += "null";
            return;
        }
        Deeper deeper(*this, member);
        json += '{';
        bool isFirst = true;
        shape.Type().Access().mapForEach(const_cast<void*>(map), [&](const void* key, void* value) {
            // Remembered before the comma so that an entry with an empty key can be removed
            // together with it. After {"a":1 the size is 6; the comma and two quotes make it 9,
            // and the text is cut back to 6. `isFirst` stays unchanged, so the next entry is
            // separated correctly.
            auto end = json.size();
            if (!isFirst) json += ',';
            auto keyStart = json.size();
            WriteQuoted(keyShape, key);
            if (json.size() == keyStart + 2) {  // the key is empty: JsonReader would reject the text
                json.resize(end);
                Log::Error("An entry with an empty key can't stand in JSON. It is left out.");
                return;
            }
            isFirst = false;
            json += ':';
            Write(shape.Element(), value, nullptr);
        });
        json += '}';
    }

    std::string& json;
    const JsonSerializationArgs& args;
    // Null unless the root object implements the interface. It points into that object and isn't
    // owned.
    IGenericDataProvider* provider = nullptr;
    /// Where the current value stands in the generic data, for example "sounds/0/volume". Only used if
    /// `provider` isn't null.
    std::string path;
};

}  // namespace

std::string JsonSerializer::Serialize(const Type& type, const void* value, std::string_view key,
                                      const JsonSerializationArgs& args) {
    std::string json;
    if (!key.empty()) {
        // A key that contains a quote counts as already quoted and only gets the colon. The result
        // is then a fragment such as "volume":5, to be placed inside an object. An empty key gives
        // the value alone.
        auto isQuoted = key.find('"') != std::string_view::npos;
        json.append(isQuoted ? "" : "\"").append(key).append(isQuoted ? ":" : "\":");
    }
    AppendTo(json, type, value, args);
    return json;
}

// Keeps what `json` already holds and adds the value at its end, so callers can build larger texts
// piece by piece.
void JsonSerializer::AppendTo(std::string& json, const Type& type, const void* value,
                              const JsonSerializationArgs& args) {
    JsonWriter(json, args).WriteRoot(JsonShape::Of(type), value);
}

// Goes straight to JsonScalar, without JsonWriter, so it adds no quotes and follows no pointers.
// It suits types with a scalar form.
std::string JsonSerializer::ObjectValueToString(const Type& type, const void* value) {
    std::string text;
    JsonScalar::Append(text, JsonShape::Of(type), value);
    return text;
}

}  // namespace Veltrane::Serialization
