#pragma once

#include <memory>

// Markers that change how a field or type is written in JSON. Without markers, all described fields are
// written and read, those of the class before those of its base class. An Alias replaces a field's name.

namespace Veltrane {
class PropertyTree;
}

namespace Veltrane::Serialization {

struct DontSerializeToJson {};       ///< on a field: it is neither written nor read
struct SerializeToJsonAsString {};   ///< on a field or enumeration: written in quotes, enumerations by name
struct EncodeInstanceTypeToJson {};  ///< on a field or type: writes the name of the object's type, too
struct GenericObject {};             ///< on a field: stored in generic data, see IGenericDataProvider
struct Flags {};                     ///< on an enumeration: its values are bits that can be combined
struct HideInInspector {};           ///< on a field: tools that use the JSON schema don't show it

/// Implemented by types that write and read their JSON data themselves. The interface must also be named when
/// the type is registered: types.Add<MyType, ICustomJsonSerialization>(…).
class ICustomJsonSerialization {
public:
    virtual ~ICustomJsonSerialization() = default;
    virtual std::shared_ptr<PropertyTree> Serialize() const = 0;
    virtual void Deserialize(const std::shared_ptr<PropertyTree>& tree) = 0;
};

/// Implemented by types that need a call after all their fields were read. The interface must also be named
/// when the type is registered.
class IDeserializationCallback {
public:
    virtual ~IDeserializationCallback() = default;
    virtual void OnDeserialization() = 0;
};

}  // namespace Veltrane::Serialization
