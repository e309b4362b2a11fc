#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "sdk/json/JsonDocument.h"
#include "sdk/json/PropertyTree.h"

namespace Veltrane::Serialization {

/// Converts JSON text to a PropertyTree and back. JsonReader.cpp lists the deviations from standard JSON that
/// are accepted.
class JsonParser {
public:
    /// Throws InvalidJsonFormatException.
    static std::shared_ptr<PropertyTree> ParseJsonToPropertyTree(std::string_view json) {
        return JsonDocument(json).Root().Tree();
    }
    /// Returns compact text. On each level, scalars are written before objects and arrays, even in an array.
    static std::string GetJsonFromPropertyTree(const PropertyTree& tree);
    static void AppendTree(std::string& json, const PropertyTree& tree);
};

}  // namespace Veltrane::Serialization
