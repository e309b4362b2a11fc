#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Veltrane::Serialization {

struct SchemaFieldDefinition {
    std::vector<std::string> possibleTypesId;  ///< references into the schema's types
    std::string title;
    bool hideInInspector = false;
    bool isGeneric = false;  ///< any of several types may stand there

    std::vector<const Type*> possibleTypes;  ///< in the same order; not written, like the field
    const Field* fieldInfo = nullptr;        ///< none for a top-level entry

    static void Describe(TypeBuilder<SchemaFieldDefinition>& type);
};

/// What stands in the JSON text for a type: "object", "array", "enum", "string", "decimal", "boolean",
/// "integer".
struct SchemaTypeDefinition {
    SchemaTypeDefinition(std::string type = "") : type(std::move(type)) {}
    virtual ~SchemaTypeDefinition() = default;

    std::string type;
    std::string assemblyType;  ///< the described type's full name

    static void Describe(TypeBuilder<SchemaTypeDefinition>& type);
};

struct ArraySchemaTypeDefinition : SchemaTypeDefinition {
    ArraySchemaTypeDefinition() : SchemaTypeDefinition("array") {}
    SchemaFieldDefinition element;
    static void Describe(TypeBuilder<ArraySchemaTypeDefinition>& type);
};

struct ComplexSchemaTypeDefinition : SchemaTypeDefinition {
    ComplexSchemaTypeDefinition() : SchemaTypeDefinition("object") {}
    OrderedMap<std::string, SchemaFieldDefinition> properties;
    static void Describe(TypeBuilder<ComplexSchemaTypeDefinition>& type);
};

struct EnumSchemaTypeDefinition : SchemaTypeDefinition {
    EnumSchemaTypeDefinition() : SchemaTypeDefinition("enum") {}
    std::string insertType = "integer";
    OrderedMap<std::string, std::string> values;  ///< what a tool shows, what it inserts
    static void Describe(TypeBuilder<EnumSchemaTypeDefinition>& type);
};

/// The shape that the serializer gives to objects: tools that edit configurations read it as JSON.
struct Schema {
    OrderedMap<std::string, SchemaFieldDefinition> fields;                 ///< the top level
    OrderedMap<std::string, std::shared_ptr<SchemaTypeDefinition>> types;  ///< by reference, each once

    const SchemaTypeDefinition* GetTypeDefinition(const Type& type) const;
    const SchemaTypeDefinition* GetTypeDefinitionForRef(std::string_view typeRef) const;
    /// A top-level field; of an owner type a property, or what an array holds, whatever the name.
    const SchemaFieldDefinition* GetFieldDefinition(std::string_view fieldName,
                                                    const Type* ownerType = nullptr) const;

    static void Describe(TypeBuilder<Schema>& type);
};

class JsonSchemaGenerator {
public:
    static Schema Generate(const Type& type);  ///< as one field with the type's full name
    static Schema Generate(const OrderedMap<std::string, const Type*>& types);
    static std::string GetTypeRefForType(const Type& type);
};

void RegisterSchemaTypes(TypeRegistry& types);

}  // namespace Veltrane::Serialization
