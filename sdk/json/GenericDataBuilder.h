#pragma once

#include <vector>

#include "platform/core/Type.h"
#include "sdk/json/GenericData.h"
#include "sdk/json/PropertyTree.h"

namespace Veltrane::Serialization {

/// Where the value of a configuration node's field is stored.
enum class SerializationSupport : int32_t {
    Engine = 0,       ///< in the field itself: numbers, texts, simple structures, and lists of them
    CoreGeneric = 1,  ///< in the node's generic data: interfaces, dictionaries, lists of lists
    None = 2,         ///< not stored, for example callbacks
};

/// Converts objects to generic data, see IGenericDataProvider.
class GenericDataBuilder {
public:
    static SerializationSupport GetSerializationSupportForField(const Field& field);

    /// Adds a subtree to `parent` for each field of the object. Values that the field itself can store are
    /// left out, so many subtrees are empty. If `parent` is null, provider.GenericData() is used.
    static void FillGenericDataForObject(IGenericDataProvider& provider, const Type& type, const void* object,
                                         PropertyTree::TreeRef parent = nullptr);
    /// Writes the whole value into `parent`.
    static void SerializeToGenericObject(PropertyTree& parent, const Type& type, const void* value);
};

}  // namespace Veltrane::Serialization
