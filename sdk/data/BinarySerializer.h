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

/// Objects of described types to the compact stream of save data and back, as bytes or as Base64 text. A
/// value that is none has no text.
class BinarySerializer {
public:
    static constexpr auto DefaultBinarySettings = MemberSelection::Fields;
    static constexpr auto LegacyBinarySettings = MemberSelection::FieldsAndAccessors;

    /// For data of the earliest versions; switched back before anything else is stored.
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

    /// On a thread of its own. The object may change as soon as the call has returned; what it can't store is
    /// thrown at once.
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

    /// Throws FormatError for a damaged text and InvalidCast when it holds something else.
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
    /// The target is new.
    static void Deserialize(const Type& type, void* target, std::string_view input);
    static void Deserialize(const Type& type, void* target, std::span<const std::byte> input);

private:
    static inline MemberSelection settings = DefaultBinarySettings;
    static inline bool legacyDataCompatible = false;
};

}  // namespace Veltrane::Serialization
