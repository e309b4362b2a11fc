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
    std::vector<std::string> possibleTypesId;  ///< keys of Schema::types
    std::string title;
    bool hideInInspector = false;
    bool isGeneric = false;  ///< the value can have one of several types

    /// The types of possibleTypesId, in the same order; not written to the schema.
    std::vector<const Type*> possibleTypes;
    const Field* fieldInfo = nullptr;  ///< null if the entry isn't a field; not written to the schema

    static void Describe(TypeBuilder<SchemaFieldDefinition>& type);
};

/// Describes a type. `type` is its form in JSON: "object", "array", "enum", "string", "decimal", "boolean" or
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
    /// The number of each enumerator, by its name. Editing tools insert the number into the JSON text.
    OrderedMap<std::string, std::string> values;
    static void Describe(TypeBuilder<EnumSchemaTypeDefinition>& type);
};

/// Describes the JSON form of types and their fields. Tools that edit configurations read it as JSON.
struct Schema {
    /// An entry for each type that was passed to JsonSchemaGenerator::Generate(), by the name given there.
    OrderedMap<std::string, SchemaFieldDefinition> fields;
    /// The described types. Their keys are the results of GetTypeRefForType().
    OrderedMap<std::string, std::shared_ptr<SchemaTypeDefinition>> types;

    const SchemaTypeDefinition* GetTypeDefinition(const Type& type) const;
    const SchemaTypeDefinition* GetTypeDefinitionForRef(std::string_view typeRef) const;
    /// Finds a field of `ownerType` or, if that is null, an entry of `fields`. If `ownerType` is a list or
    /// array, returns the definition of its elements and ignores the name. Null if there is no such field.
    const SchemaFieldDefinition* GetFieldDefinition(std::string_view fieldName,
                                                    const Type* ownerType = nullptr) const;

    static void Describe(TypeBuilder<Schema>& type);
};

class JsonSchemaGenerator {
public:
    /// Creates a schema for one type. Its entry in Schema::fields has the type's full name.
    static Schema Generate(const Type& type);
    static Schema Generate(const OrderedMap<std::string, const Type*>& types);
    static std::string GetTypeRefForType(const Type& type);
};

void RegisterSchemaTypes(TypeRegistry& types);

}  // namespace Veltrane::Serialization
