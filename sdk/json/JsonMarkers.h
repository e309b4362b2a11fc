#pragma once

#include <memory>

// How a described field or type stands in JSON text. All described fields are written and read, own ones
// before the base's; an Alias replaces the name.

namespace Veltrane {
class PropertyTree;
}

namespace Veltrane::Serialization {

struct DontSerializeToJson {};       ///< on a field: leaves it out
struct SerializeToJsonAsString {};   ///< on a field or an enumeration: names of values; numbers in quotes
struct EncodeInstanceTypeToJson {};  ///< on a field or a type: the object's type stands with it
struct GenericObject {};             ///< on a field: lives in the generic data of its configuration node
struct Flags {};                     ///< on an enumeration: its values add up
struct HideInInspector {};           ///< on a field: for tools that show a schema

/// Writes and reads itself. As with every interface that stored objects are asked for, the registration of
/// the type has to name it among the parents.
class ICustomJsonSerialization {
public:
    virtual ~ICustomJsonSerialization() = default;
    virtual std::shared_ptr<PropertyTree> Serialize() const = 0;
    virtual void Deserialize(const std::shared_ptr<PropertyTree>& tree) = 0;
};

/// Is told once all its fields are read.
class IDeserializationCallback {
public:
    virtual ~IDeserializationCallback() = default;
    virtual void OnDeserialization() = 0;
};

}  // namespace Veltrane::Serialization
