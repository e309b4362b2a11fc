#pragma once

#include <memory>
#include <string>
#include <vector>

#include "sdk/json/PropertyTree.h"

namespace Veltrane::Serialization {

struct GenericObjectNodeChild {
    std::string name;
    std::string propertyGuid;  ///< of the child node
};

struct GenericObjectNode {
    std::string propertyGuid;  ///< its identity
    std::string path;          ///< names joined by "/"
    std::string value;         ///< JSON text of a node without children
    std::string type;
    std::vector<GenericObjectNodeChild> children;
};

/// Keeps generic data in the older form: a flat list of nodes that refer to each other.
class ILegacyGenericDataProvider {
public:
    virtual ~ILegacyGenericDataProvider() = default;
    virtual const std::vector<GenericObjectNode>& RootGenericObjects() const = 0;
    virtual const std::vector<GenericObjectNode>& GenericObjects() const = 0;  ///< every node
};

class LegacyGenericDataConverter {
public:
    /// Throws InvalidJsonFormatException when a node's value is no JSON text.
    static std::shared_ptr<PropertyTree> ConvertLegacyGenericDataToContainer(
        const ILegacyGenericDataProvider& provider);
};

}  // namespace Veltrane::Serialization
