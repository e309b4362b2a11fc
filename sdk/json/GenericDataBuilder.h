#pragma once

#include <vector>

#include "platform/core/Type.h"
#include "sdk/json/GenericData.h"
#include "sdk/json/PropertyTree.h"

namespace Veltrane::Serialization {

/// Where the value of a described field is kept.
enum class SerializationSupport : int32_t {
    Engine = 0,       ///< in the field itself
    CoreGeneric = 1,  ///< in the generic data beside it: interfaces, dictionaries, lists of lists
    None = 2,
};

/// Puts objects into the layout of generic data.
class GenericDataBuilder {
public:
    static SerializationSupport GetSerializationSupportForField(const Field& field);

    /// A subtree for every stored field of the object, with contents where only generic data can hold them.
    /// Without a parent the provider's own tree is filled.
    static void FillGenericDataForObject(IGenericDataProvider& provider, const Type& type, const void* object,
                                         PropertyTree::TreeRef parent = nullptr);
    /// The whole value, below the parent.
    static void SerializeToGenericObject(PropertyTree& parent, const Type& type, const void* value);
};

}  // namespace Veltrane::Serialization
