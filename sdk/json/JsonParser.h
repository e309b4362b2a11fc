#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "sdk/json/JsonDocument.h"
#include "sdk/json/PropertyTree.h"

namespace Veltrane::Serialization {

/// JSON text to a tree and back. What the reader lets pass beyond plain JSON stands at the top of
/// JsonReader.cpp.
class JsonParser {
public:
    /// Throws InvalidJsonFormatException.
    static std::shared_ptr<PropertyTree> ParseJsonToPropertyTree(std::string_view json) {
        return JsonDocument(json).Root().Tree();
    }
    /// Compact text. The values of each level come before its subtrees, in arrays as well.
    static std::string GetJsonFromPropertyTree(const PropertyTree& tree);
    static void AppendTree(std::string& json, const PropertyTree& tree);
};

}  // namespace Veltrane::Serialization
