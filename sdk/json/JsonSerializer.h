#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Type.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Serialization {

/// Key of an object's type, where the text must name it.
inline constexpr std::string_view EncodedTypeKey = "core_InstanceType";
/// Key of a scalar inside generic data.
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

/// Described objects to compact JSON text. Object graphs must have no rings.
class JsonSerializer {
public:
    /// With a key the text is a member of an object, not a document.
    static std::string Serialize(const Type& type, const void* value, std::string_view key = "",
                                 const JsonSerializationArgs& args = {});
    static void AppendTo(std::string& json, const Type& type, const void* value,
                         const JsonSerializationArgs& args = {});

    /// The text of a single value, without quotes: numbers in the invariant form, enumerations by name.
    static std::string ObjectValueToString(const Type& type, const void* value);
};

}  // namespace Veltrane::Serialization
