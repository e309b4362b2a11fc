#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/files/Files.h"
#include "sdk/data/SaveStream.h"

namespace Veltrane::Serialization {

/// Reads a save stream. Everything that is damaged, or names a type that the program doesn't know, throws:
/// FormatError, or InvalidCast for a value of another type. Types are found by former names, too.
class SaveStreamReader {
public:
    SaveStreamReader(std::span<const std::byte> stream, MemberSelection selection);  ///< keeps no copy
    /// Only once. The target is new, of exactly the type.
    void ReadRoot(const Type& type, void* target);

private:
    struct NamedType {
        std::string_view name;
        const Type* type = nullptr;      ///< once it was looked up
        const Type* declared = nullptr;  ///< where it stood last,
        const Type* actual = nullptr;    ///< and what it was there
    };
    struct Head {
        ElementKind kind;  ///< without an id
        std::string_view name;
        NamedType* type;  ///< none for "no type"
        uint32_t id = 0;
    };
    class Depth;

    const std::byte* Take(size_t size);
    template <class T>
    T Read();
    int32_t ReadNumber();
    size_t ReadCount(size_t smallest);  ///< of things that take so many bytes at least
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
    std::unordered_map<uint32_t, Object> objects;  ///< those that may be met again, by id
    int depth = 0;
};

}  // namespace Veltrane::Serialization
