#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Errors.h"
#include "sdk/json/JsonProperty.h"

namespace Veltrane {
class PropertyTree;
}

namespace Veltrane::Serialization {

/// Malformed JSON text.
class InvalidJsonFormatException : public FormatError {
    using FormatError::FormatError;
};

/// JSON data laid out flat, for one reading: the values in the order of the text, each object or array
/// followed by what it holds. Texts are views of the source, which must outlive it. Trees and typed objects
/// are made from it.
class JsonDocument {
public:
    class Node {
    public:
        JsonObjectType Kind() const { return kind; }
        bool IsScalar() const { return kind != JsonObjectType::Object && kind != JsonObjectType::Array; }
        /// An array's items have none: they go by their position.
        bool HasKey() const { return keyStart != nullptr; }
        std::string_view Key() const { return {keyStart, keySize}; }
        std::string_view Text() const { return {static_cast<const char*>(start), size}; }  ///< of a scalar
        uint32_t Count() const { return size; }  ///< of an object's or array's children

        const Node* Next() const { return this + length; }  ///< the one behind it and its children
        const Node* FirstChild() const { return this + 1; }

        /// The tree that it came from; a new one when it came from a text.
        std::shared_ptr<PropertyTree> Tree() const;

    private:
        friend class JsonDocument;
        friend class JsonReader;

        const char* keyStart = nullptr;
        const void* start = nullptr;  ///< of a scalar's text; else the tree that it came from, if any
        uint32_t keySize = 0;
        uint32_t size = 0;
        uint32_t length = 1;
        JsonObjectType kind = JsonObjectType::Object;
    };

    /// Throws InvalidJsonFormatException.
    explicit JsonDocument(std::string_view text);
    explicit JsonDocument(const PropertyTree& tree);
    JsonDocument(const JsonDocument&) = delete;
    JsonDocument& operator=(const JsonDocument&) = delete;

    const Node& Root() const { return nodes[root]; }
    bool IsWhole() const { return isWhole; }  ///< the text didn't end before what had begun in it

private:
    friend class JsonReader;
    void Add(const PropertyTree& tree);

    std::vector<Node> nodes;
    uint32_t root = 0;
    bool isWhole = true;
    std::unique_ptr<char[]> unescaped;  ///< texts that differ from their source
    std::deque<std::string> positions;  ///< keys of items whose array turned out to be an object
};

}  // namespace Veltrane::Serialization
