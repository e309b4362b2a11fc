/*
 * Builds a schema by walking from the requested types through their fields and list items. A field
 * entry names the types it can hold by reference strings, and the walk adds a definition to
 * Schema::types for each reference that isn't there yet. A definition is stored before the types
 * inside it are visited, which is what ends the walk for types that contain themselves. The
 * lookups in Schema build their keys with the same function as the generator, so both sides must
 * keep using it.
 */
#include "sdk/json/JsonSchemaGenerator.h"

#include <algorithm>

#include "sdk/json/Decimal.h"
#include "sdk/json/JsonShape.h"
#include "sdk/json/ReflectionUtility.h"

namespace Veltrane::Serialization {
namespace {

using Form = JsonShape::Form;

// An empty result means that the form has no short name. PlainKind() and GetTypeRefForType() both
// use that as a test, so a new name here also changes what they return.
std::string_view Nickname(Form form) {
    switch (form) {
        case Form::Int32:
            return "int";
        case Form::UInt32:
            return "uint";
        case Form::Int64:
            return "long";
        case Form::UInt64:
            return "ulong";
        case Form::Int16:
            return "short";
        case Form::UInt16:
            return "ushort";
        case Form::Single:
            return "float";
        case Form::Double:
            return "double";
        case Form::Decimal:
            return "decimal";
        case Form::Boolean:
            return "bool";
        case Form::Text:
        case Form::NullableText:
            return "string";
        case Form::Char:
            return "char";
        default:
            return "";
    }
}

/// The schema's type name for numbers, strings and booleans. Empty for all other types.
std::string_view PlainKind(Form form) {
    switch (form) {
        case Form::Text:
        case Form::NullableText:
        case Form::Char:
            return "string";
        case Form::Single:
        case Form::Double:
        case Form::Decimal:
            return "decimal";
        case Form::Boolean:
            return "boolean";
        default:
            // The other forms with a nickname are handled above, so a nickname found here belongs
            // to an integer. Int64 has "long" and gives "integer"; Enum has none and gives an
            // empty text.
            return Nickname(form).empty() ? "" : "integer";
    }
}

// Strips any nesting of the two: a pointer to a nullable int32_t ends at int32_t. The schema
// therefore describes a pointer and its target alike.
const Type& BehindPointers(const Type& type) {
    auto leads = type.Kind() == TypeKind::Pointer || type.Kind() == TypeKind::Nullable;
    return leads ? BehindPointers(*type.Element()) : type;
}

bool IsSequence(const Type& type) { return type.Kind() == TypeKind::List || type.Kind() == TypeKind::Array; }

SchemaFieldDefinition Define(std::string title, std::vector<const Type*> possibleTypes) {
    SchemaFieldDefinition definition;
    definition.title = std::move(title);
    for (auto possible : possibleTypes) {
        definition.possibleTypesId.push_back(JsonSchemaGenerator::GetTypeRefForType(*possible));
    }
    // Moved only now because the loop above still reads it. Both vectors keep the same order, and
    // AddTypesOf() pairs them by index.
    definition.possibleTypes = std::move(possibleTypes);
    return definition;
}

/// Describes the value of a field, or the items of a list. `field` is null for a list that doesn't belong to
/// a field.
SchemaFieldDefinition DefineMember(const Type& declared, const Field* field, std::string title) {
    auto& type = BehindPointers(declared);
    // An abstract type, or a field marked GenericObject, offers a choice of all inheriting types.
    // A list keeps its single type even then: AddType() passes the field on when it describes the
    // items, so the choice appears there.
    auto isGeneric = type.IsAbstract() || (field && field->Markers().Has<GenericObject>());
    auto definition =
        Define(std::move(title), isGeneric && !IsSequence(type)
                                     ? ReflectionUtility::GetInheritingTypes(type, {.includeBaseType = true})
                                     : std::vector{&type});
    definition.fieldInfo = field;
    definition.hideInInspector = field && field->Markers().Has<HideInInspector>();
    definition.isGeneric = isGeneric;
    return definition;
}

/// All stored fields of a type, those of base classes first.
std::vector<const Field*> FieldsAsDefined(const Type& type) {
    // Counts the base classes above the class that declares the field. With C derived from B and B
    // from A, the fields of A get 0, those of B 1 and those of C 2. The sort must be stable so
    // that fields of one class keep their order.
    auto depth = [](const Field* field) {
        int bases = 0;
        for (auto base = field->DeclaringType().Base(); base; base = base->Base()) ++bases;
        return bases;
    };
    std::vector<const Field*> fields;
    for (auto& member : JsonShape::Of(type).Members()) fields.push_back(member.field);
    std::ranges::stable_sort(fields, {}, depth);
    return fields;
}

// Works on the caller's schema, whose `types` also records what has been visited. AddTypesOf() and
// AddType() call each other until no new reference turns up.
class Generator {
public:
    explicit Generator(Schema& schema) : schema(schema) {}

    /// Adds the types that the field can hold to the schema, unless they are already there.
    void AddTypesOf(const SchemaFieldDefinition& field) {
        for (size_t i = 0; i < field.possibleTypes.size(); ++i) {
            auto& reference = field.possibleTypesId[i];
            if (!schema.types.Contains(reference))
                AddType(reference, *field.possibleTypes[i], field.fieldInfo);
        }
    }

private:
    // Chooses the kind of definition. Whatever isn't plain, a sequence or an enumeration is
    // described as an object. `field` is the field that led to the type, or null; only the branch
    // for sequences uses it, to apply the field's markers to the items.
    void AddType(const std::string& reference, const Type& type, const Field* field) {
        auto kind = PlainKind(JsonShape::Of(type).TypeForm());
        if (!kind.empty()) {
            // Only plain types set `type` here. The other definitions get it from their
            // constructors.
            Add<SchemaTypeDefinition>(reference, type)->type = kind;
        } else if (IsSequence(type)) {
            auto array = Add<ArraySchemaTypeDefinition>(reference, type);
            array->element = DefineMember(*type.Element(), field, "");
            AddTypesOf(array->element);
        } else if (type.Kind() == TypeKind::Enum) {
            auto rows = std::vector(type.Rows().begin(), type.Rows().end());
            // Compares the numbers as unsigned, which puts negative ones last: -1, 0 and 5 are
            // listed as 0, 5, -1. Enumerators with equal numbers keep their order.
            std::ranges::stable_sort(rows, {},
                                     [](const EnumRow& row) { return static_cast<uint64_t>(row.value); });
            auto enumeration = Add<EnumSchemaTypeDefinition>(reference, type);
            for (auto& row : rows) enumeration->values.Add(row.name, std::to_string(row.value));
        } else {
            auto object = Add<ComplexSchemaTypeDefinition>(reference, type);
            for (auto field : FieldsAsDefined(type)) {
                // If a name occurs twice, the entry of the base class stays, because its fields
                // come first.
                object->properties.TryAdd(field->Name(),
                                          DefineMember(field->FieldType(), field, field->Name()));
            }
            // Visiting a property can lead back to this type, for example through a pointer to its
            // own class. It is then found in the schema, with all its properties already filled
            // in.
            for (auto [name, property] : object->properties) AddTypesOf(property);
        }
    }

    // Stores the definition while it is still empty and returns it to be filled in. The schema and
    // the caller share the object, so later changes reach the schema, and nested visits find the
    // reference taken.
    template <class Definition>
    std::shared_ptr<Definition> Add(const std::string& reference, const Type& type) {
        auto definition = std::make_shared<Definition>();
        definition->assemblyType = type.FullName();
        schema.types.Add(reference, definition);
        return definition;
    }

    Schema& schema;
};

}  // namespace

// The result is a key of Schema::types, so a change here changes the schema's text. A pointer to
// int32_t gives "int". In lists and arrays the element adds its full name, not its own reference.
std::string JsonSchemaGenerator::GetTypeRefForType(const Type& declared) {
    auto& type = BehindPointers(declared);
    auto nickname = Nickname(JsonShape::Of(type).TypeForm());
    if (!nickname.empty()) return std::string(nickname);
    if (type.Kind() == TypeKind::Array) return type.Element()->FullName() + "[]";
    if (type.Kind() == TypeKind::List) return "List<" + type.Element()->FullName() + ">";
    return type.FullName();
}

Schema JsonSchemaGenerator::Generate(const Type& type) { return Generate({{type.FullName(), &type}}); }

Schema JsonSchemaGenerator::Generate(const OrderedMap<std::string, const Type*>& types) {
    Schema schema;
    // Uses Define() rather than DefineMember(), so an abstract type passed in is listed as itself,
    // without its inheriting types.
    for (auto [name, type] : types) schema.fields.Add(name, Define(type->Name(), {&BehindPointers(*type)}));
    // Only `types` grows here, so iterating over `fields` meanwhile is possible. Each Generator
    // sees what the earlier ones added, and a type shared by several entries is described once.
    for (auto [name, field] : schema.fields) Generator(schema).AddTypesOf(field);
    return schema;
}

const SchemaTypeDefinition* Schema::GetTypeDefinition(const Type& type) const {
    return GetTypeDefinitionForRef(JsonSchemaGenerator::GetTypeRefForType(type));
}

// Returns null for an unknown reference. The definition still belongs to the schema, so the
// pointer must not be used after it.
const SchemaTypeDefinition* Schema::GetTypeDefinitionForRef(std::string_view typeRef) const {
    auto found = types.Find(typeRef);
    return found ? found->get() : nullptr;
}

const SchemaFieldDefinition* Schema::GetFieldDefinition(std::string_view fieldName,
                                                        const Type* ownerType) const {
    if (!ownerType) return fields.Find(fieldName);
    auto owner = GetTypeDefinition(*ownerType);
    // A dynamic_cast of null gives null, so an owner that the schema doesn't know falls through
    // both casts and the result is null.
    if (auto array = dynamic_cast<const ArraySchemaTypeDefinition*>(owner)) return &array->element;
    auto object = dynamic_cast<const ComplexSchemaTypeDefinition*>(owner);
    return object ? object->properties.Find(fieldName) : nullptr;
}

void SchemaFieldDefinition::Describe(TypeBuilder<SchemaFieldDefinition>& type) {
    type.Field<&SchemaFieldDefinition::possibleTypesId>()
        .Field<&SchemaFieldDefinition::title>()
        .Field<&SchemaFieldDefinition::hideInInspector>()
        .Field<&SchemaFieldDefinition::isGeneric>();
}

void SchemaTypeDefinition::Describe(TypeBuilder<SchemaTypeDefinition>& type) {
    type.Field<&SchemaTypeDefinition::type>().Field<&SchemaTypeDefinition::assemblyType>();
}

// This type and the two below list only the fields they add. RegisterSchemaTypes() names
// SchemaTypeDefinition as their base.
void ArraySchemaTypeDefinition::Describe(TypeBuilder<ArraySchemaTypeDefinition>& type) {
    type.Field<&ArraySchemaTypeDefinition::element>();
}

void ComplexSchemaTypeDefinition::Describe(TypeBuilder<ComplexSchemaTypeDefinition>& type) {
    type.Field<&ComplexSchemaTypeDefinition::properties>();
}

void EnumSchemaTypeDefinition::Describe(TypeBuilder<EnumSchemaTypeDefinition>& type) {
    type.Field<&EnumSchemaTypeDefinition::insertType>().Field<&EnumSchemaTypeDefinition::values>();
}

void Schema::Describe(TypeBuilder<Schema>& type) { type.Field<&Schema::fields>().Field<&Schema::types>(); }

void RegisterSchemaTypes(TypeRegistry& types) {
    types.Add<SchemaFieldDefinition>("Veltrane.Serialization.Json.SchemaFieldDefinition");
    types.Add<SchemaTypeDefinition>("Veltrane.Serialization.Json.SchemaTypeDefinition");
    types.Add<ArraySchemaTypeDefinition, SchemaTypeDefinition>(
        "Veltrane.Serialization.Json.ArraySchemaTypeDefinition");
    types.Add<ComplexSchemaTypeDefinition, SchemaTypeDefinition>(
        "Veltrane.Serialization.Json.ComplexSchemaTypeDefinition");
    types.Add<EnumSchemaTypeDefinition, SchemaTypeDefinition>(
        "Veltrane.Serialization.Json.EnumSchemaTypeDefinition");
    types.Add<Schema>("Veltrane.Serialization.Json.Schema");
}

}  // namespace Veltrane::Serialization
