#pragma once

#include <memory>
#include <string>
#include <vector>

#include "sdk/json/PropertyTree.h"

namespace Veltrane::Serialization {

struct GenericObjectNodeChild {
    std::string name;
    std::string propertyGuid;  ///< identifies the child node
};

struct GenericObjectNode {
    std::string propertyGuid;  ///< identifies this node
    std::string path;          ///< names of the fields that lead to this node, joined by "/"
    std::string value;         ///< JSON text of a node without children
    std::string type;
    std::vector<GenericObjectNodeChild> children;
};

/// Provides generic data in its old format: a flat list of nodes that refer to each other by propertyGuid.
class ILegacyGenericDataProvider {
public:
    virtual ~ILegacyGenericDataProvider() = default;
    virtual const std::vector<GenericObjectNode>& RootGenericObjects() const = 0;
    /// All nodes, including children.
    virtual const std::vector<GenericObjectNode>& GenericObjects() const = 0;
};

class LegacyGenericDataConverter {
public:
    /// Converts generic data from the old format to the one of IGenericDataProvider. Throws
    /// InvalidJsonFormatException if a node's value isn't valid JSON.
    static std::shared_ptr<PropertyTree> ConvertLegacyGenericDataToContainer(
        const ILegacyGenericDataProvider& provider);
};

}  // namespace Veltrane::Serialization
