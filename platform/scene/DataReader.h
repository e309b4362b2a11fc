#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "platform/core/TypeRegistry.h"
#include "platform/scene/FilePosition.h"

namespace platform {

using Json = nlohmann::json;

/// Sets described fields from the values of a file; see SceneReader for their form. Refuses what does not
/// fit.
class DataReader {
public:
    /// Takes over values that stand for more than themselves: references, calls, resources. False: read it
    /// here.
    using Special = std::function<bool(const Type& type, const Json& from, void* at)>;
    DataReader(FilePosition& position, Special special) : position(position), special(std::move(special)) {}

    void ReadFields(const Type& type, const Json& from, void* object);
    void ReadValue(const Type& type, const Json& from, void* at);
    /// Reads one member when it is there.
    template <class T>
    bool ReadMember(const Json& from, const char* key, T& into) {
        return ReadMember(from, key, TypeOf<T>(), &into);
    }
    [[noreturn]] void Expect(std::string_view expected, const Json& found) const;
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
