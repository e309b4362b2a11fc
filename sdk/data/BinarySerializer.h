#pragma once

#include <span>
#include <string>
#include <string_view>

#include "platform/core/Task.h"
#include "platform/core/TypeOf.h"
#include "platform/files/Files.h"
#include "sdk/data/SaveStream.h"
#include "sdk/json/Exceptions.h"

namespace Veltrane::Serialization {

/// Converts objects of described types to the binary format of save data (see SaveStream.h) and back. The
/// result is bytes or a Base64 text. Null values can't be converted.
class BinarySerializer {
public:
    static constexpr auto DefaultBinarySettings = MemberSelection::Fields;
    static constexpr auto LegacyBinarySettings = MemberSelection::FieldsAndAccessors;

    /// Chooses the format for both reading and writing. Pass true to read data that the earliest versions of
    /// the program have stored. Pass false again before you write, because new data must have the present
    /// format.
    static void SetLegacyDataCompatibleMode(bool legacyDataCompatible);
    static bool LegacyDataCompatible() { return legacyDataCompatible; }
    static void Reinitialize(MemberSelection newSettings) { settings = newSettings; }

    template <class T>
    static Bytes Serialize(const T& input) {
        return Serialize(TypeOf<T>(), &input);
    }
    template <class T>
    static std::string SerializeToString(const T& input) {
        return SerializeToString(TypeOf<T>(), &input);
    }
    static Bytes Serialize(const Type& type, const void* input);
    static std::string SerializeToString(const Type& type, const void* input);

    /// Converts the object in the background. The object may change as soon as the function has returned.
    /// Throws at once if the object has a value that can't be stored.
    template <class T>
    static Task<Bytes> SerializeAsync(const T& input) {
        return SerializeAsync(TypeOf<T>(), &input);
    }
    template <class T>
    static Task<std::string> SerializeToStringAsync(const T& input) {
        return SerializeToStringAsync(TypeOf<T>(), &input);
    }
    static Task<Bytes> SerializeAsync(const Type& type, const void* input);
    static Task<std::string> SerializeToStringAsync(const Type& type, const void* input);

    /// Throws FormatError if the data is damaged, and InvalidCast if it holds a value of another type.
    template <class T>
    static T Deserialize(std::string_view input) {
        T result{};
        Deserialize(TypeOf<T>(), &result, input);
        return result;
    }
    template <class T>
    static T Deserialize(std::span<const std::byte> input) {
        T result{};
        Deserialize(TypeOf<T>(), &result, input);
        return result;
    }
    /// `target` must be a newly constructed object, because members that `input` lacks keep their values.
    static void Deserialize(const Type& type, void* target, std::string_view input);
    static void Deserialize(const Type& type, void* target, std::span<const std::byte> input);

private:
    static inline MemberSelection settings = DefaultBinarySettings;
    static inline bool legacyDataCompatible = false;
};

}  // namespace Veltrane::Serialization
