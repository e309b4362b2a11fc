#pragma once

#include <cstring>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/files/Files.h"
#include "sdk/data/SaveStream.h"

namespace Veltrane::Serialization {

/// Writes an object as a save stream. Putting a value into the stream costs no more than a copy of it, so the
/// body is also the picture of the object that another thread can finish while the object changes.
class SaveStreamWriter {
public:
    /// Throws NotSupportedError for what the stream can't hold.
    SaveStreamWriter(const Type& type, const void* root, MemberSelection selection);
    /// The whole stream, on any thread.
    Bytes Finish() const;

private:
    /// Grows in large steps, so that small things are put in cheaply.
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
        void PutNumber(uint32_t value);  ///< a size and so many bytes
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

    /// A table of texts in the order of their first use. Whoever uses them is known by address; mostly they
    /// take turns, so the search begins behind the last one found.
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
    struct Met {
        uint32_t id;
        size_t kindAt, idAt;  ///< where the first one's kind stands, and where its id belongs
        bool isShared = false;
    };

    /// The declared type is none for the root.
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
    std::unordered_map<const void*, Met> met;  ///< objects that others may lead to as well
    std::vector<const Met*> shared;
    std::vector<std::pair<const std::type_info*, const Type*>> actualTypes;
};

}  // namespace Veltrane::Serialization
