/*
 * Turns an object and what it leads to into a save stream. The constructor does the whole walk:
 * Write() looks through pointers, nullable values and Value, WriteValue() writes the head and
 * chooses the method for the content, and that method calls Write() again for each nested value.
 * Names and types get their places in the tables as they are met, so the tables are complete only
 * after the walk. The elements therefore go into `body`, and Finish() puts the tables in front of
 * it and adds the ids of objects that were met more than once.
 */
#include "sdk/data/SaveStreamWriter.h"

#include <algorithm>
#include <cstring>

#include "platform/core/Clock.h"
#include "platform/core/TypeOf.h"
#include "sdk/data/Guid.h"
#include "sdk/json/Decimal.h"
#include "sdk/json/JsonShape.h"

namespace Veltrane::Serialization {
namespace {

// Returns the number of bytes used, but `to` must have room for 5. The 2-byte form is signed: 300
// takes it, while 40000 needs 4 bytes, because the reader would take its 2-byte form for a
// negative number.
size_t EncodeNumber(std::byte* to, uint32_t value) {
    auto number = static_cast<int32_t>(value);
    uint8_t size = number == 0 ? 0 : value <= 0xFF ? 1 : number == static_cast<int16_t>(number) ? 2 : 4;
    *to = static_cast<std::byte>(size);
    // Copies all 4 bytes, even if `size` is smaller. The next value overwrites those that aren't needed.
    std::memcpy(to + 1, &number, sizeof number);
    return size + 1;
}

constexpr uint8_t Present = 1;

}  // namespace

void SaveStreamWriter::Buffer::PutNumber(uint32_t value) {
    std::byte encoded[5];
    Put(encoded, EncodeNumber(encoded, value));
}

void SaveStreamWriter::Buffer::PutText(std::string_view text) {
    auto length = text.size();
    // Writes 7 bits at a time, lowest first, and sets the top bit while more follow: 300 becomes
    // 0xAC 0x02.
    for (; length >= 0x80; length >>= 7) Put(static_cast<uint8_t>(length | 0x80));
    Put(static_cast<uint8_t>(length));
    Put(text.data(), text.size());
}

void SaveStreamWriter::Buffer::PutTable(const std::vector<std::string>& texts) {
    PutNumber(static_cast<uint32_t>(texts.size()));
    for (auto& text : texts) {
        // The flag tells the reader whether a text follows, so an empty text takes a single byte.
        Put(static_cast<uint8_t>(!text.empty()));
        if (!text.empty()) PutText(text);
    }
}

uint32_t SaveStreamWriter::Table::Add(const void* user, std::string text) {
    // Equal texts share one place, so two fields of different classes that are both named "Key"
    // add two users but one text.
    auto place = static_cast<uint32_t>(std::ranges::find(texts, text) - texts.begin());
    if (place == texts.size()) texts.push_back(std::move(text));
    users.emplace_back(user, place);
    next = users.size();
    return place;
}

SaveStreamWriter::SaveStreamWriter(const Type& type, const void* root, MemberSelection selection)
    : selection(selection) {
    // The table is keyed by address. `this` serves as a key for the root, which has no field of
    // its own.
    auto name = names.PlaceOf(this, [] { return "Root"; });
    // No declared type is given, so the head of the root names its type.
    Write(name, nullptr, type, root);
}

Bytes SaveStreamWriter::Finish() const {
    Buffer stream;
    stream.PutTable(names.Texts());
    stream.PutTable(types.Texts());
    // An object is stored with an id only if there are references to it. This is known only now, so insert
    // the ids while copying.
    auto first = shared;
    // `shared` is in the order in which objects were met for the second time, but copying needs
    // them by position. An inner object begins behind the head of the outer one, so the stretches
    // from kindAt to idAt don't overlap.
    std::ranges::sort(first, {}, &WrittenObject::kindAt);
    size_t done = 0;
    auto copyTo = [&](size_t end) {
        stream.Put(body.Data() + done, end - done);
        done = end;
    };
    for (auto object : first) {
        // With kindAt 10 and idAt 14, this copies bytes 0 to 9, writes the changed kind in place
        // of byte 10, copies 11 to 13, inserts the id and goes on from 14.
        copyTo(object->kindAt);
        stream.Put(WithId(static_cast<ElementKind>(body.Data()[done++])));
        copyTo(object->idAt);
        stream.PutNumber(object->id);
    }
    copyTo(body.Size());
    return stream.Take();
}

uint32_t SaveStreamWriter::NoName() {
    return names.PlaceOf(nullptr, [] { return ""; });
}

uint32_t SaveStreamWriter::PlaceOf(const Type* type) {
    return types.PlaceOf(type, [&] { return type ? StoredNameOf(*type) : ""; });
}

void SaveStreamWriter::WriteHead(ElementKind kind, uint32_t name, uint32_t type) {
    // A kind byte and two numbers of up to 5 bytes make 11. The head is encoded in place, and what
    // it doesn't use is given back, so body.Size() is then the end of the head.
    constexpr size_t longest = 11 + sizeof(int32_t);
    auto head = body.Room(longest);
    head[0] = static_cast<std::byte>(kind);
    auto size = 1 + EncodeNumber(head + 1, name);
    size += EncodeNumber(head + size, type);
    body.GiveBack(longest - size);
}

void SaveStreamWriter::Write(uint32_t name, const Type* declared, const Type& type, const void* value) {
    auto& access = type.Access();
    const void* target = value;
    switch (type.Kind()) {
        case TypeKind::Pointer: {
            target = access.target(value);
            if (!target) break;
            // With accessors, even a pointer that isn't shared can be met twice: a smart property
            // tells the storage of its field storedValue again as "Value".
            auto mayBeMetAgain = access.isShared(value) || selection != MemberSelection::Fields;
            // Also moves `target` to the start of the whole object. Pointers to different base
            // classes of one object thus get the same identity.
            auto& actual = MostDerived(*type.Element(), target);
            return WriteValue(name, declared, actual, target, mayBeMetAgain ? target : nullptr);
        }
        case TypeKind::Nullable:
            target = access.target(value);
            // StoredType() doesn't look inside a Nullable, so the declared type differs from the
            // element type here and the head names the latter.
            if (target) return WriteValue(name, declared, *type.Element(), target, nullptr);
            break;
        case TypeKind::String:
            if (type.IsNullable()) {
                auto& text = *static_cast<const NullableString*>(value);
                target = text ? &*text : nullptr;
            }
            if (target) return WriteValue(name, declared, TypeOf<std::string>(), target, nullptr);
            break;
        default:
            // WriteSimple() dereferences the type, so a null one must be written as Absent.
            if (&type == &TypeOf<TypeObject>() && !static_cast<const TypeObject*>(value)->type) break;
            // The content of a Value has another type than the declared one, so its head names the
            // type. The reader can't do without it.
            if (&type != &TypeOf<Value>()) return WriteValue(name, declared, type, value, nullptr);
            auto& anything = *static_cast<const Value*>(value);
            if (!anything.IsNull())
                return WriteValue(name, declared, *anything.Type(), anything.Data(), nullptr);
    }
    WriteHead(ElementKind::Absent, name, PlaceOf(nullptr));
}

const Type& SaveStreamWriter::MostDerived(const Type& type, const void*& object) {
    if (!type.Access().mostDerived) return type;
    auto [cppType, start] = type.Access().mostDerived(const_cast<void*>(object));
    object = start;
    // Remembers the types found so far. A miss costs no more than another lookup.
    for (auto& [known, actual] : actualTypes) {
        if (known == cppType) return *actual;
    }
    auto& actual = TypeByCppType(*cppType, type);
    // The lookup can return a type other than that of the object. Storing the object as that type
    // could lose its own fields, so this throws instead.
    if (actual.CppType() != *cppType) {
        throw NotSupportedError("An object behind a pointer to '" + type.FullName() +
                                "' is of a type that stored data can't name.");
    }
    actualTypes.emplace_back(cppType, &actual);
    return actual;
}

/// `identity` is the object's address if other pointers may lead to the same object, else null.
void SaveStreamWriter::WriteValue(uint32_t name, const Type* declared, const Type& type, const void* value,
                                  const void* identity) {
    auto kind = ElementKindOf(type);
    auto isDeclared = declared && &StoredType(*declared) == &type;
    // Simple values are written in full each time, even behind a shared pointer. They come back as
    // separate objects.
    if (kind == ElementKind::Simple) {
        WriteHead(kind, name, PlaceOf(isDeclared ? nullptr : &type));
        body.Put(Present);
        WriteSimple(type, value);
        return;
    }
    WrittenObject* first = nullptr;
    if (identity) {
        auto [place, isNew] = written.try_emplace(identity);
        first = &place->second;
        if (!isNew) {
            // Enters the object into `shared` at the second meeting only. Three pointers to one
            // object give one content, two references and one entry. The entry is a pointer into
            // `written`, whose elements must therefore keep their addresses while others are
            // added.
            if (!std::exchange(first->isShared, true)) shared.push_back(first);
            WriteHead(ElementKind::Reference, name, PlaceOf(nullptr));
            body.PutNumber(first->id);
            return;
        }
    }
    auto kindAt = body.Size();
    WriteHead(kind, name, PlaceOf(isDeclared ? nullptr : &type));
    ++lastId;
    // Must be set before the content is written: if the content leads back to this object, the
    // reference needs its id. The positions enclose the head, and Finish() inserts the id right
    // behind it.
    if (first) *first = {lastId, kindAt, body.Size()};
    switch (kind) {
        case ElementKind::Collection:
        case ElementKind::Array:
            return WriteItems(type, value);
        case ElementKind::Dictionary:
            return WriteDictionary(type, value);
        case ElementKind::MultiDimensionalArray:
            return WriteMultiDimensionalArray(type, value);
        default:
            return WriteMembers(type, value);
    }
}

void SaveStreamWriter::WriteSimple(const Type& type, const void* value) {
    switch (type.Kind()) {
        case TypeKind::String:
            return body.PutText(*static_cast<const std::string*>(value));
        case TypeKind::Enum:
            // Enums take 4 bytes whatever their size in memory, as ReadSimple() expects.
            return body.Put(static_cast<int32_t>(type.Access().enumRead(value)));
        case TypeKind::Array: {
            auto& bytes = *static_cast<const Array<uint8_t>*>(value);
            body.PutNumber(static_cast<uint32_t>(bytes.size()));
            if (bytes.size() > 0) body.Put(&bytes[0], bytes.size());
            return;
        }
        case TypeKind::Record:
            if (&type == &TypeOf<Decimal>()) return body.Put(static_cast<const Decimal*>(value)->Parts());
            if (&type == &TypeOf<Guid>()) return body.Put(static_cast<const Guid*>(value)->bytes);
            // The records with a form of their own have to be tested before the last line of this
            // case, which takes the value for 8 bytes of ticks.
            if (&type == &TypeOf<TypeObject>())
                return body.PutText(StoredNameOf(*static_cast<const TypeObject*>(value)->type));
            return body.Put(value, sizeof(int64_t));  // the ticks of a date or a time span
        default:
            if (!type.IsPrimitive()) {
                throw NotSupportedError("A value of type '" + type.FullName() + "' can't be stored.");
            }
            body.Put(value, type.Size());
    }
}

void SaveStreamWriter::WriteMembers(const Type& type, const void* object) {
    auto fields = type.Fields();
    if (fields.empty()) JsonShape::Of(type).WarnIfNothingIsStored();
    auto isStored = [](const Field& field) { return field.FieldType().Kind() != TypeKind::Callback; };
    // The count stands before the members, so it must be known in advance. It has to use the same
    // test as the loop below, or the reader would lose its place. The accessors are collected
    // first for the same reason.
    auto count = static_cast<uint32_t>(std::ranges::count_if(fields, isStored));
    std::vector<std::tuple<std::string_view, const Type*, const void*>> accessors;
    if (selection == MemberSelection::FieldsAndAccessors) {
        ForEachAccessor(type, const_cast<void*>(object), [&](auto name, auto& valueType, auto value) {
            accessors.emplace_back(name, &valueType, value);
        });
    }
    body.PutNumber(count + static_cast<uint32_t>(accessors.size()));
    for (auto& field : fields) {
        if (!isStored(field)) continue;
        // The address of the field is the key, so the objects of one class share the place of the
        // name.
        auto name = names.PlaceOf(&field, [&] { return field.Name(); });
        Write(name, &field.FieldType(), field.FieldType(), field.In(object));
    }
    for (auto [name, valueType, value] : accessors) {
        auto place = names.PlaceOf(name.data(), [name = name] { return std::string(name); });
        Write(place, valueType, *valueType, value);
    }
}

/// Writes a list or an array. The number 0 in front of the item count is required by the format: for a list,
/// it is the number of additional members; for an array, it is the first index.
void SaveStreamWriter::WriteItems(const Type& type, const void* list) {
    auto& element = *type.Element();
    auto& access = type.Access();
    auto count = access.listSize(list);
    body.PutNumber(PlaceOf(&StoredType(element)));
    body.PutNumber(0);
    body.PutNumber(static_cast<uint32_t>(count));
    for (size_t i = 0; i < count; ++i) {
        // Items have no name. Their head names a type if it isn't the one declared for the
        // element, for example for a derived object in a list of base pointers.
        Write(NoName(), &element, element, access.listAt(const_cast<void*>(list), i));
    }
}

void SaveStreamWriter::WriteMultiDimensionalArray(const Type& type, const void* array) {
    auto& element = *type.Element();
    auto& access = type.Access();
    auto lengths = access.arrayLengths(array);
    auto count = access.listSize(array);
    body.PutNumber(PlaceOf(&StoredType(element)));
    body.PutNumber(static_cast<uint32_t>(lengths.size()));
    for (auto length : lengths) {
        body.PutNumber(static_cast<uint32_t>(length));
        body.PutNumber(0);  // the index at which this dimension begins
    }
    body.PutNumber(static_cast<uint32_t>(count));
    std::vector<uint32_t> index(lengths.size());
    for (size_t i = 0; i < count; ++i) {
        // Each item is preceded by its index, with the number of dimensions in front, from which
        // the reader computes its place.
        body.PutNumber(static_cast<uint32_t>(index.size()));
        for (auto each : index) body.PutNumber(each);
        Write(NoName(), &element, element, access.listAt(const_cast<void*>(array), i));
        // Counts up like an odometer, with the last dimension fastest: for the lengths 2 and 3,
        // (0, 2) is followed by (1, 0). This has to match the order of listAt().
        for (auto dimension = index.size(); dimension-- > 0;) {
            if (++index[dimension] < lengths[dimension]) break;
            index[dimension] = 0;
        }
    }
}

void SaveStreamWriter::WriteDictionary(const Type& type, const void* map) {
    auto &key = *type.Key(), &element = *type.Element();
    auto& access = type.Access();
    body.PutNumber(PlaceOf(&StoredType(key)));
    body.PutNumber(PlaceOf(&StoredType(element)));
    body.PutNumber(0);  // number of additional members, always 0
    body.PutNumber(static_cast<uint32_t>(access.mapSize(map)));
    // Key and value follow each other as two elements, in the order in which the map is visited.
    // The reader relies on the pairs, not on their order.
    access.mapForEach(const_cast<void*>(map), [&](const void* itemKey, void* item) {
        Write(NoName(), &key, key, itemKey);
        Write(NoName(), &element, element, item);
    });
}

}  // namespace Veltrane::Serialization
