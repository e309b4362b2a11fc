/*
 * Rebuilds objects from a save stream in one pass from front to back. The constructor reads the
 * tables of names and types; then ReadRoot() reads the root element and, through it, the elements
 * inside. For each element, ReadHead() gives kind, name, type and id, ReadElement() matches the
 * type against the declared one, and ReadContent() fills the target, calling ReadElement() again
 * for nested values. These methods share the position in `rest`, so each has to consume exactly
 * its own bytes, or the next one starts in the middle of a value. Objects with an id are kept in
 * `objects` for later references.
 */
#include "sdk/data/SaveStreamReader.h"

#include <cstring>

#include "platform/core/Clock.h"
#include "platform/core/TypeOf.h"
#include "sdk/data/Guid.h"
#include "sdk/json/Decimal.h"
#include "sdk/json/JsonShape.h"
#include "sdk/json/ReflectionUtility.h"

namespace Veltrane::Serialization {
namespace {

// An element has at least a kind byte and the indices of its name and type, which take one byte
// each if they are 0.
constexpr size_t SmallestElement = 3;
constexpr int DeepestNesting = 200;

[[noreturn]] void ThrowDamaged(std::string_view what) {
    throw FormatError("The save stream is damaged: " + std::string(what) + ".");
}

template <class Table>
auto& At(Table& table, int32_t place) {
    if (place < 0 || static_cast<size_t>(place) >= table.size()) ThrowDamaged("a place outside its table");
    return table[static_cast<size_t>(place)];
}

}  // namespace

/// Limits the nesting of objects, so that a damaged stream can't overflow the stack.
class SaveStreamReader::Depth {
public:
    explicit Depth(SaveStreamReader& reader) : reader(reader) {
        // ReadContent() creates one Depth per call, so the root is level 1 and level 201 throws.
        // The destructor lowers the count also when a nested read throws.
        if (++reader.depth > DeepestNesting) ThrowDamaged("too many objects inside each other");
    }
    ~Depth() { --reader.depth; }

private:
    SaveStreamReader& reader;
};

// Reading numbers, texts, tables and heads of elements

const std::byte* SaveStreamReader::Take(size_t size) {
    // Checked before moving, so that `rest` never passes the end. The returned pointer leads into
    // the stream itself, so texts read through it are views, not copies.
    if (size > rest.size()) ThrowDamaged("it ends too early");
    auto taken = rest.data();
    rest = rest.subspan(size);
    return taken;
}

template <class T>
T SaveStreamReader::Read() {
    T value;
    // Values can stand at any offset, so the bytes are copied. Reading through a cast pointer
    // would need alignment.
    std::memcpy(&value, Take(sizeof value), sizeof value);
    return value;
}

int32_t SaveStreamReader::ReadNumber() {
    // The first byte is the size. A single byte is unsigned, but two are signed: 200 comes as 1,
    // 200, while 40000 doesn't fit into int16_t and comes with 4 bytes.
    switch (Read<uint8_t>()) {
        case 0:
            return 0;
        case 1:
            return Read<uint8_t>();
        case 2:
            return Read<int16_t>();
        default:
            return Read<int32_t>();
    }
}

size_t SaveStreamReader::ReadCount(size_t smallest) {
    auto count = ReadNumber();
    // Bounds the count before memory is allocated for it: with 30 bytes left and items of at least
    // 3 bytes, a count of 11 throws. Dividing avoids the overflow that a multiplication could
    // have.
    if (count < 0 || static_cast<size_t>(count) > rest.size() / smallest)
        ThrowDamaged("a count is too large");
    return static_cast<size_t>(count);
}

std::string_view SaveStreamReader::ReadText() {
    uint64_t length = 0;
    // The length comes in groups of 7 bits, lowest first, and the top bit says that another
    // follows: 0xAC 0x02 gives 0x2C + (2 << 7) = 300. More than five groups throw.
    for (int shift = 0;; shift += 7) {
        if (shift > 28) ThrowDamaged("a text is too long");
        auto part = Read<uint8_t>();
        length |= static_cast<uint64_t>(part & 0x7F) << shift;
        if (part < 0x80) break;
    }
    return {reinterpret_cast<const char*>(Take(length)), length};
}

std::vector<std::string_view> SaveStreamReader::ReadTable() {
    std::vector<std::string_view> texts(ReadCount(1));
    for (auto& text : texts) {
        // An entry with the flag 0 has no text after it and stays empty. In the table of types,
        // such an entry stands for the declared type.
        if (Read<uint8_t>() != 0) text = ReadText();
    }
    return texts;
}

SaveStreamReader::NamedType* SaveStreamReader::ReadType() {
    // The pointer that is returned stays valid because `types` doesn't grow after the constructor.
    auto& named = At(types, ReadNumber());
    return named.name.empty() ? nullptr : &named;
}

SaveStreamReader::Head SaveStreamReader::ReadHead() {
    auto kind = static_cast<ElementKind>(Read<uint8_t>());
    if (kind < ElementKind::Collection || kind > ElementKind::MultiDimensionalArrayWithId)
        ThrowDamaged("an element of unknown kind");
    auto& name = At(names, ReadNumber());
    Head head{WithoutId(kind), name, ReadType()};
    // WithoutId() has changed the kinds that carry an id, for example 8 to 2. A Reference has no
    // such partner but carries an id too. Otherwise the id stays 0, which means none.
    if (head.kind != kind || kind == ElementKind::Reference) head.id = static_cast<uint32_t>(ReadNumber());
    return head;
}

// Finding the types that the stream names

const Type& SaveStreamReader::Find(NamedType& named) {
    if (!named.type) named.type = ReflectionUtility::GetTypeIncludingFormerNames(named.name);
    if (!named.type)
        throw FormatError("The save stream names an unknown type: '" + std::string(named.name) + "'.");
    return *named.type;
}

/// Returns the C++ type of an element. Several C++ types can have the same name in the stream. If `declared`
/// has the element's type name, returns `declared`.
const Type& SaveStreamReader::ActualType(const Head& head, const Type& declared) {
    if (!head.type) return declared;
    auto& named = *head.type;
    if (named.declared != &declared) {
        auto name = declared.QualifiedName();
        // Compares the text first, which needs no lookup. If it differs, Find() resolves it, so a
        // former name of `declared` counts as `declared` too. Find() has then also set named.type,
        // which the next line uses if the types differ.
        auto isDeclared = named.name == name || Find(named).QualifiedName() == name;
        named.actual = isDeclared ? &declared : named.type;
        named.declared = &declared;
    }
    return *named.actual;
}

// Reading elements

SaveStreamReader::SaveStreamReader(std::span<const std::byte> stream, MemberSelection selection)
    : selection(selection), rest(stream) {
    names = ReadTable();
    for (auto name : ReadTable()) types.push_back({name});
}

void SaveStreamReader::ReadRoot(const Type& type, void* target) { ReadElement(type, target); }

void SaveStreamReader::ReadElement(const Type& type, void* target) { ReadElement(ReadHead(), type, target); }

/// If the stream has a null value, the target keeps the value that its constructor has set.
void SaveStreamReader::ReadElement(const Head& head, const Type& type, void* target) {
    if (head.kind == ElementKind::Absent) return;
    if (head.kind == ElementKind::Reference) return ReadReference(head, type, target);
    if (&type == &TypeOf<Value>()) {
        // The declared type, Value, doesn't tell what is inside, so the writer names the type of
        // the content.
        if (!head.type) ThrowDamaged("a value without a type");
        auto& actual = Find(*head.type);
        *static_cast<Value*>(target) = Value::OfObject(actual, ReadObject(head, actual));
        return;
    }
    if (type.Kind() != TypeKind::Pointer && type.Kind() != TypeKind::Nullable) {
        // Without a type in the head, ActualType() returns the type it was given, so head.type
        // isn't null inside this branch.
        if (&ActualType(head, StoredType(type)) != &StoredType(type)) {
            throw InvalidCast("The save stream has a '" + std::string(head.type->name) + "' in place of a '" +
                              type.FullName() + "'.");
        }
        return ReadContent(head, type, target);
    }
    auto& declared = *type.Element();
    auto& actual = ActualType(head, declared);
    if (!actual.IsAssignableTo(declared)) {
        throw InvalidCast("The save stream has a '" + actual.FullName() + "' in place of a '" +
                          declared.FullName() + "'.");
    }
    auto object = ReadObject(head, actual);
    // Passes the object together with the address of its `declared` part, which can differ from
    // the start of the object if `declared` is a base class.
    type.Access().setTarget(target, {object, actual.Cast(object.get(), declared)});
}

std::shared_ptr<void> SaveStreamReader::ReadObject(const Head& head, const Type& type) {
    auto object = type.Create();
    // Registered before the content is read, because the content may refer back to it, as a child
    // that points to its parent does.
    if (head.id != 0) objects[head.id] = {object, &type};
    ReadContent(head, type, object.get());
    return object;
}

void SaveStreamReader::ReadReference(const Head& head, const Type& type, void* target) {
    auto found = objects.find(head.id);
    // References lead backwards: the writer puts the object where it first meets it, so an unknown
    // id can't be resolved further on.
    if (found == objects.end()) ThrowDamaged("a reference to nothing");
    auto& [object, actual] = found->second;
    if (type.Kind() != TypeKind::Pointer || !actual->IsAssignableTo(*type.Element())) {
        throw InvalidCast("The save stream refers to a '" + actual->FullName() + "' in place of a '" +
                          type.FullName() + "'.");
    }
    type.Access().setTarget(target, {object, actual->Cast(object.get(), *type.Element())});
}

void SaveStreamReader::ReadContent(const Head& head, const Type& type, void* target) {
    // The methods below treat `target` according to the kind, so a kind that doesn't fit the type
    // must stop here. Otherwise a Collection could be read into the memory of a dictionary.
    if (head.kind != ElementKindOf(type)) {
        throw InvalidCast("The save stream has another kind of value in place of a '" + type.FullName() +
                          "'.");
    }
    Depth deeper(*this);
    switch (head.kind) {
        case ElementKind::Collection:
            return ReadItems(type, target, false);
        case ElementKind::Array:
            return ReadItems(type, target, true);
        case ElementKind::MultiDimensionalArray:
            return ReadMultiDimensionalArray(type, target);
        case ElementKind::Dictionary:
            return ReadDictionary(type, target);
        case ElementKind::Object:
            return ReadMembers(type, target);
        default:
            // Simple is the one kind left here, because ElementKindOf() returns neither Absent nor
            // Reference. A byte of 0 means that no value follows, and the target stays as it is.
            if (Read<uint8_t>() != 0) ReadSimple(type, target);
    }
}

void SaveStreamReader::ReadSimple(const Type& type, void* target) {
    switch (type.Kind()) {
        case TypeKind::String:
            if (type.IsNullable()) {
                static_cast<NullableString*>(target)->emplace(ReadText());
            } else {
                *static_cast<std::string*>(target) = ReadText();
            }
            return;
        // Not copied like other primitive values: a byte such as 2 isn't a valid bool, so each
        // byte except 0 becomes true.
        case TypeKind::Boolean:
            *static_cast<bool*>(target) = Read<uint8_t>() != 0;
            return;
        case TypeKind::Enum:
            return type.Access().enumWrite(target, Read<int32_t>());
        case TypeKind::Array: {
            Array<uint8_t> bytes(std::array<size_t, 1>{ReadCount(1)});
            if (bytes.size() > 0) std::memcpy(&bytes[0], Take(bytes.size()), bytes.size());
            *static_cast<Array<uint8_t>*>(target) = std::move(bytes);
            return;
        }
        case TypeKind::Record:
            if (&type == &TypeOf<Decimal>()) {
                auto decimal = Decimal::FromParts(Read<Decimal::Bits>());
                if (!decimal) ThrowDamaged("a decimal number without sense");
                *static_cast<Decimal*>(target) = *decimal;
            } else if (&type == &TypeOf<Guid>()) {
                static_cast<Guid*>(target)->bytes = Read<decltype(Guid::bytes)>();
            } else if (&type == &TypeOf<TypeObject>()) {
                // Here the name stands as a text, not as an index in the table, so Find() gets a
                // temporary entry.
                NamedType named{ReadText()};
                static_cast<TypeObject*>(target)->type = &Find(named);
            } else {
                std::memcpy(target, Take(sizeof(int64_t)), sizeof(int64_t));  // a date or a time span
            }
            return;
        default:
            if (!type.IsPrimitive()) ThrowDamaged("a value where there can't be one");
            std::memcpy(target, Take(type.Size()), type.Size());
    }
}

void SaveStreamReader::ReadMembers(const Type& type, void* object) {
    auto fields = type.Fields();
    if (fields.empty()) JsonShape::Of(type).WarnIfNothingIsStored();
    // Index of the field that is expected next. Members usually come in the order of the fields, so this
    // saves most searches by name.
    size_t next = 0;
    for (auto count = ReadCount(SmallestElement); count > 0; --count) {
        auto head = ReadHead();
        auto isNext = next < fields.size() && fields[next].Name() == head.name;
        // With the fields A, B, C and the members A, C, B is expected after A, so C is searched by
        // name and `next` becomes 3. B keeps the value from its constructor.
        auto field = isNext ? &fields[next] : type.FindField(head.name);
        if (!field || field->FieldType().Kind() == TypeKind::Callback) {
            if (!ReadAccessor(head, type, object)) SkipMember(head);
            continue;
        }
        // The subtraction needs FindField() to return a pointer into the same array as Fields().
        next = static_cast<size_t>(field - fields.data()) + 1;
        ReadElement(head, field->FieldType(), field->In(object));
    }
}

bool SaveStreamReader::ReadAccessor(const Head& head, const Type& type, void* object) {
    // A stream written with accessors must be read with them too. Their elements name no type if
    // it is the declared one, and SkipMember() throws without a type.
    if (selection != MemberSelection::FieldsAndAccessors) return false;
    auto isFound = false;
    ForEachAccessor(type, object, [&](auto name, auto& valueType, auto value) {
        if (name != head.name) return;
        ReadElement(head, valueType, value);
        isFound = true;
    });
    return isFound;
}

/// Skips a field that the class no longer has. Its end can only be found by reading it, which requires its
/// type.
void SaveStreamReader::SkipMember(const Head& head) {
    // These end with their head: ReadHead() has already consumed the id of a reference.
    if (head.kind == ElementKind::Absent || head.kind == ElementKind::Reference) return;
    if (!head.type) {
        throw FormatError("Unable to resolve type of member '" + std::string(head.name) +
                          "'. It is possible that it was removed. Removing members will break backwards "
                          "compatibility with old data.");
    }
    // The object is dropped, but reading it also records the ids inside it, to which members that
    // are kept may refer later.
    ReadObject(head, Find(*head.type));
}

void SaveStreamReader::ReadItems(const Type& type, void* list, bool isArray) {
    ReadType();  // the element type, which is already known from `type`
    if (isArray) {
        ReadNumber();  // the first index of the array, always 0
    } else {
        for (auto members = ReadCount(SmallestElement); members > 0; --members) SkipMember(ReadHead());
    }
    auto count = ReadCount(SmallestElement);
    auto& access = type.Access();
    if (isArray) {
        access.arrayReset(list, {&count, 1});
    } else if (access.listResize) {
        access.listResize(list, 0);  // remove what the constructor has added
        access.listResize(list, count);
    } else {
        ThrowDamaged("a list that can't be filled");
    }
    // The items must be new at this point, because a null value in the stream leaves its item
    // untouched.
    for (size_t i = 0; i < count; ++i) ReadElement(*type.Element(), access.listAt(list, i));
}

void SaveStreamReader::ReadMultiDimensionalArray(const Type& type, void* array) {
    ReadType();
    std::vector<size_t> lengths(ReadCount(2));
    std::vector<int32_t> starts;
    if (lengths.size() != type.ArrayRank()) ThrowDamaged("an array of other dimensions");
    size_t expected = 1;
    for (auto& length : lengths) {
        auto number = ReadNumber();
        starts.push_back(ReadNumber());
        length = static_cast<size_t>(number);
        // Multiplies the lengths step by step and stops on overflow, since a wrapped product could
        // match a small item count.
        if (number < 0 || __builtin_mul_overflow(expected, length, &expected))
            ThrowDamaged("an array is too large");
    }
    auto count = ReadCount(SmallestElement);
    if (count != expected) ThrowDamaged("an array with holes");
    auto& access = type.Access();
    access.arrayReset(array, lengths);
    for (; count > 0; --count) {
        size_t at = 0;
        if (ReadCount(1) != lengths.size()) ThrowDamaged("an item without a place");
        for (size_t dimension = 0; dimension < lengths.size(); ++dimension) {
            // Computed in 64 bits, because the difference of two 32-bit numbers can overflow.
            auto index = static_cast<int64_t>(ReadNumber()) - starts[dimension];
            if (index < 0 || static_cast<size_t>(index) >= lengths[dimension])
                ThrowDamaged("an item outside its array");
            // The last dimension varies fastest: with the lengths 2 and 3, the index (1, 2) gives
            // (0 * 2 + 1) * 3 + 2 = 5.
            at = at * lengths[dimension] + static_cast<size_t>(index);
        }
        ReadElement(*type.Element(), access.listAt(array, at));
    }
}

void SaveStreamReader::ReadDictionary(const Type& type, void* map) {
    ReadType();
    ReadType();
    for (auto members = ReadCount(SmallestElement); members > 0; --members) SkipMember(ReadHead());
    auto& keyType = *type.Key();
    auto& access = type.Access();
    // Replaces the map with an empty one. Entries that its constructor has added would otherwise
    // remain and make stored keys count as duplicates.
    access.destroy(map);
    access.construct(map);
    for (auto count = ReadCount(2 * SmallestElement); count > 0; --count) {
        auto key = keyType.Create();
        ReadElement(keyType, key.get());
        // The key must be complete before it is inserted, because the map finds its place by it.
        // The value is then read directly into the map.
        auto value = access.mapInsert(map, key.get());
        if (!value) ThrowDamaged("a key stands twice in a dictionary");
        ReadElement(*type.Element(), value);
    }
}

}  // namespace Veltrane::Serialization
