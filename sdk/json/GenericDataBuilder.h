#pragma once

#include <vector>

#include "platform/core/Type.h"
#include "sdk/json/GenericData.h"
#include "sdk/json/PropertyTree.h"

namespace Veltrane::Serialization {

/// Where the value of a field is stored.
enum class SerializationSupport : int32_t {
    Engine = 0,       ///< stored in the field itself
    CoreGeneric = 1,  ///< stored in the node's generic data: interfaces, dictionaries, lists of lists
    None = 2,         ///< nowhere, for example callbacks
};

/// Converts objects to generic data, see IGenericDataProvider.
class GenericDataBuilder {
public:
    static SerializationSupport GetSerializationSupportForField(const Field& field);

    /// Adds a subtree for each stored field of the object. The subtree contains a value only if the field
    /// itself can't store it. If `parent` is null, the subtrees are added to the provider's own tree.
    static void FillGenericDataForObject(IGenericDataProvider& provider, const Type& type, const void* object,
                                         PropertyTree::TreeRef parent = nullptr);
    /// Writes the whole value into `parent`.
    static void SerializeToGenericObject(PropertyTree& parent, const Type& type, const void* value);
};

}  // namespace Veltrane::Serialization
