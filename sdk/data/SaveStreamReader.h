#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/files/Files.h"
#include "sdk/data/SaveStream.h"

namespace Veltrane::Serialization {

/// Reads a save stream. Throws FormatError if the stream is damaged or names an unknown type, and InvalidCast
/// if a value isn't of the expected type. Also finds types by their former names.
class SaveStreamReader {
public:
    /// Doesn't copy the stream: its bytes must stay valid until everything is read.
    SaveStreamReader(std::span<const std::byte> stream, MemberSelection selection);
    /// Reads the stored object into `target`, which must be a newly constructed object of exactly this type.
    /// Can only be called once, because it uses up the stream.
    void ReadRoot(const Type& type, void* target);

private:
    /// An entry of the table of types. It keeps the result of the last lookup, because the items of a list
    /// often have the same type.
    struct NamedType {
        std::string_view name;
        const Type* type = nullptr;  ///< null until it is looked up
        /// Cache of ActualType(): the argument and the result of the last call.
        const Type* declared = nullptr;
        const Type* actual = nullptr;
    };
    struct Head {
        ElementKind kind;  ///< without the id: for example Object instead of ObjectWithId
        std::string_view name;
        NamedType* type;  ///< null if the value has the declared type
        uint32_t id = 0;
    };
    class Depth;

    const std::byte* Take(size_t size);
    template <class T>
    T Read();
    int32_t ReadNumber();
    /// Reads the number of items that follow. Throws if the rest of the stream is too short for so many items
    /// of at least `smallest` bytes.
    size_t ReadCount(size_t smallest);
    std::string_view ReadText();
    std::vector<std::string_view> ReadTable();
    NamedType* ReadType();
    Head ReadHead();

    const Type& Find(NamedType& named);
    const Type& ActualType(const Head& head, const Type& declared);
    void ReadElement(const Type& type, void* target);
    void ReadElement(const Head& head, const Type& type, void* target);
    void ReadContent(const Head& head, const Type& type, void* target);
    std::shared_ptr<void> ReadObject(const Head& head, const Type& type);
    void ReadReference(const Head& head, const Type& type, void* target);
    void ReadSimple(const Type& type, void* target);
    void ReadMembers(const Type& type, void* object);
    bool ReadAccessor(const Head& head, const Type& type, void* object);
    void SkipMember(const Head& head);
    void ReadItems(const Type& type, void* list, bool isArray);
    void ReadMultiDimensionalArray(const Type& type, void* array);
    void ReadDictionary(const Type& type, void* map);

    const MemberSelection selection;
    std::span<const std::byte> rest;
    std::vector<std::string_view> names;
    std::vector<NamedType> types;
    struct Object {
        std::shared_ptr<void> object;
        const Type* type;
    };
    std::unordered_map<uint32_t, Object> objects;  ///< objects to which references may follow, by id
    int depth = 0;
};

}  // namespace Veltrane::Serialization
