#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "platform/core/TypeRegistry.h"
#include "platform/scene/FilePosition.h"

namespace platform {

using Json = nlohmann::json;

/// Sets described fields from JSON; SceneReader.h explains the format. Throws a FormatError that tells the
/// position in the file if a value doesn't fit its field.
class DataReader {
public:
    /// A function that reads values which need the scene: references to objects, AuthoredCalls and resources.
    /// DataReader tries it first for every value. If it returns false, DataReader reads the value itself.
    using Special = std::function<bool(const Type& type, const Json& from, void* at)>;
    DataReader(FilePosition& position, Special special) : position(position), special(std::move(special)) {}

    void ReadFields(const Type& type, const Json& from, void* object);
    void ReadValue(const Type& type, const Json& from, void* at);
    /// Reads a member of a JSON object. Returns false and changes nothing if it is missing.
    template <class T>
    bool ReadMember(const Json& from, const char* key, T& into) {
        return ReadMember(from, key, TypeOf<T>(), &into);
    }
    /// Throws a FormatError: "`expected` is expected here, not …".
    [[noreturn]] void Expect(std::string_view expected, const Json& found) const;
    /// Throws a FormatError if `from` isn't a JSON object or has keys other than `keys`.
    void AllowOnly(const Json& from, std::initializer_list<std::string_view> keys) const;

private:
    bool ReadMember(const Json& from, const char* key, const Type& type, void* into);
    void ReadAnything(const Json& from, Value& into);
    void ReadNumber(const Type& type, const Json& from, void* at);
    template <class T>
    void ReadInteger(const Json& from, void* at);
    double ReadReal(const Json& from, double most);
    void ReadText(const Type& type, const Json& from, void* at);
    void ReadCharacter(const Json& from, void* at);
    void ReadEnum(const Type& type, const Json& from, void* at);
    void ReadRecord(const Type& type, const Json& from, void* at);
    bool ReadFloats(const Type& type, const Json& from, void* at);
    void ReadList(const Type& type, const Json& from, void* at);
    void ReadMap(const Type& type, const Json& from, void* at);
    void ReadPointer(const Type& type, const Json& from, void* at);

    FilePosition& position;
    Special special;
};

}  // namespace platform
