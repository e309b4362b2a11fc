#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Type.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Serialization {

/// The key of an object's type name. It is written only where the reader can't know the type otherwise.
inline constexpr std::string_view EncodedTypeKey = "core_InstanceType";
/// The key of a scalar in generic data, see IGenericDataProvider.
inline constexpr std::string_view EncodedValueKey = "core_InstanceValue";

struct JsonSerializationArgs {
    using IsSkipped = bool (*)(const Markers&);
    std::vector<IsSkipped> dontSerializeFieldAttributesTypes;

    bool Skips(const Markers& markers) const {
        return std::ranges::any_of(dontSerializeFieldAttributesTypes,
                                   [&](auto isSkipped) { return isSkipped(markers); });
    }

    /// Leaves out the fields that carry the marker.
    template <class Marker>
    JsonSerializationArgs& Skip() {
        dontSerializeFieldAttributesTypes.push_back(
            [](const Markers& markers) { return markers.Has<Marker>(); });
        return *this;
    }
};

/// Converts objects of described types to compact JSON text. Objects must not refer to each other in a cycle,
/// because writing them would never end.
class JsonSerializer {
public:
    /// If `key` isn't empty, returns a member of an object, "key":value, instead of a complete document.
    static std::string Serialize(const Type& type, const void* value, std::string_view key = "",
                                 const JsonSerializationArgs& args = {});
    static void AppendTo(std::string& json, const Type& type, const void* value,
                         const JsonSerializationArgs& args = {});

    /// Returns the text of a scalar without quotes. Enumerations are written by name.
    static std::string ObjectValueToString(const Type& type, const void* value);
};

}  // namespace Veltrane::Serialization
