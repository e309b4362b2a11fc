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
    /// Throws InvalidJsonFormatException if the text is malformed.
    static std::shared_ptr<PropertyTree> ParseJsonToPropertyTree(std::string_view json) {
        return JsonDocument(json).Root().Tree();
    }
    /// Returns text without white space. On each level, scalars are written before objects and arrays, even
    /// in an array: [[1],2] becomes [2,[1]].
    static std::string GetJsonFromPropertyTree(const PropertyTree& tree);
    static void AppendTree(std::string& json, const PropertyTree& tree);
};

}  // namespace Veltrane::Serialization
