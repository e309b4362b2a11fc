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

/// Thrown for malformed JSON text.
class InvalidJsonFormatException : public FormatError {
    using FormatError::FormatError;
};

/// JSON data as a list of nodes, in the order of the text: the children of an object or array directly follow
/// it. JsonDeserializer reads objects from it, and Node::Tree() converts it to a PropertyTree. Strings are
/// views of the source, which must outlive the document.
class JsonDocument {
public:
    class Node {
    public:
        JsonObjectType Kind() const { return kind; }
        bool IsScalar() const { return kind != JsonObjectType::Object && kind != JsonObjectType::Array; }
        /// False for the root, and for the items of an array that was read from a text. In an array from a
        /// PropertyTree, the key of an item is its index.
        bool HasKey() const { return keyStart != nullptr; }
        std::string_view Key() const { return {keyStart, keySize}; }
        /// Only for scalars.
        std::string_view Text() const { return {static_cast<const char*>(start), size}; }
        uint32_t Count() const { return size; }  ///< number of children; only for objects and arrays

        const Node* Next() const { return this + nodeCount; }  ///< the node after this one and its children
        const Node* FirstChild() const { return this + 1; }

        /// The PropertyTree from which this node was made, or a new one if it was read from a text. Only for
        /// objects and arrays.
        std::shared_ptr<PropertyTree> Tree() const;

    private:
        friend class JsonDocument;
        friend class JsonReader;

        const char* keyStart = nullptr;
        /// For a scalar, its text. For an object or array, its PropertyTree, or null if it was read from a
        /// text.
        const void* start = nullptr;
        uint32_t keySize = 0;
        uint32_t size = 0;       ///< length of a scalar's text in bytes, or else the number of children
        uint32_t nodeCount = 1;  ///< number of nodes: this one and everything below it
        JsonObjectType kind = JsonObjectType::Object;
    };

    /// Throws InvalidJsonFormatException if the text is malformed.
    explicit JsonDocument(std::string_view text);
    explicit JsonDocument(const PropertyTree& tree);
    JsonDocument(const JsonDocument&) = delete;
    JsonDocument& operator=(const JsonDocument&) = delete;

    const Node& Root() const { return nodes[root]; }
    /// False if the text ended within an object, array or string. That isn't an error: the document then
    /// contains what was complete.
    bool IsWhole() const { return isWhole; }

private:
    friend class JsonReader;
    void Add(const PropertyTree& tree);

    std::vector<Node> nodes;
    uint32_t root = 0;
    bool isWhole = true;
    std::unique_ptr<char[]> unescaped;  ///< buffer for strings that contain escape sequences
    /// The keys "0", "1" and so on, for the items of an array that was closed by "}" instead of "]". Such an
    /// array is read as an object, and the items of an object need keys.
    std::deque<std::string> positions;
};

}  // namespace Veltrane::Serialization
