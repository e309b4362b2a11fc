#pragma once

#include <cstring>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/files/Files.h"
#include "sdk/data/SaveStream.h"

namespace Veltrane::Serialization {

/// Writes an object as a save stream. The constructor copies all values, so the object may change while
/// another thread calls Finish().
class SaveStreamWriter {
public:
    /// Throws NotSupportedError if the object has a value that can't be stored.
    SaveStreamWriter(const Type& type, const void* root, MemberSelection selection);
    /// Returns the complete stream. Any thread may call it.
    Bytes Finish() const;

private:
    /// A byte buffer, which grows in large steps, so that adding small values is cheap.
    class Buffer {
    public:
        std::byte* Room(size_t size) {
            if (used + size > bytes.size()) bytes.resize(2 * bytes.size() + size + 1024);
            return bytes.data() + std::exchange(used, used + size);
        }
        void GiveBack(size_t unusedRoom) { used -= unusedRoom; }
        void Put(const void* data, size_t size) { std::memcpy(Room(size), data, size); }
        template <class T>
        void Put(T value) {
            Put(&value, sizeof value);
        }
        /// Writes a byte with the number's size, then the number in that many bytes.
        void PutNumber(uint32_t value);
        void PutText(std::string_view text);
        void PutTable(const std::vector<std::string>& texts);
        size_t Size() const { return used; }
        const std::byte* Data() const { return bytes.data(); }
        Bytes Take() {
            bytes.resize(used);
            return std::move(bytes);
        }

    private:
        Bytes bytes;
        size_t used = 0;
    };

    /// The names in the stream, each stored once, in the order of their first use. To avoid comparing texts,
    /// PlaceOf() finds a name by the address of the object that has it, for example a Field. Names often
    /// repeat in the same order, so each search begins after the entry that was found last.
    class Table {
    public:
        template <class TextOf>
        uint32_t PlaceOf(const void* user, TextOf textOf) {
            for (size_t i = 0; i < users.size(); ++i) {
                if (next >= users.size()) next = 0;
                auto& known = users[next++];
                if (known.first == user) return known.second;
            }
            return Add(user, textOf());
        }
        const std::vector<std::string>& Texts() const { return texts; }

    private:
        uint32_t Add(const void* user, std::string text);
        std::vector<std::pair<const void*, uint32_t>> users;
        std::vector<std::string> texts;
        size_t next = 0;
    };
    /// An object that was written, and to which other pointers may lead.
    struct WrittenObject {
        uint32_t id;
        size_t kindAt, idAt;  ///< positions in `body` of the object's kind and of the space for its id
        bool isShared = false;
    };

    /// `declared` is the declared type of the field or of the list's items; null for the root. If the value
    /// has this type, the stream doesn't repeat the type's name.
    void Write(uint32_t name, const Type* declared, const Type& type, const void* value);
    void WriteValue(uint32_t name, const Type* declared, const Type& type, const void* value,
                    const void* identity);
    void WriteHead(ElementKind kind, uint32_t name, uint32_t type);
    void WriteSimple(const Type& type, const void* value);
    void WriteMembers(const Type& type, const void* object);
    void WriteItems(const Type& type, const void* list);
    void WriteMultiDimensionalArray(const Type& type, const void* array);
    void WriteDictionary(const Type& type, const void* map);
    const Type& MostDerived(const Type& type, const void*& object);

    uint32_t NoName();
    uint32_t PlaceOf(const Type* type);

    const MemberSelection selection;
    Buffer body;
    Table names, types;
    uint32_t lastId = 0;
    std::unordered_map<const void*, WrittenObject> written;  ///< by the object's address
    std::vector<const WrittenObject*> shared;                ///< objects to which a reference was written
    std::vector<std::pair<const std::type_info*, const Type*>> actualTypes;
};

}  // namespace Veltrane::Serialization
