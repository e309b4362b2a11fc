#include "sdk/json/GenericDataBuilder.h"

#include "platform/core/TypeOf.h"
#include "sdk/json/JsonSerializer.h"
#include "sdk/json/JsonShape.h"
#include "sdk/log/Log.h"

namespace Veltrane::Serialization {
namespace {

using Form = JsonShape::Form;
using Actual = JsonShape::Actual;

/// Follows all pointers. Returns the object to which the last pointer leads, with its actual type. The object
/// is null if one of the pointers is null.
Actual Follow(const JsonShape& shape, const void* value) {
    switch (shape.TypeForm()) {
        case Form::Pointer:
        case Form::Nullable:
            return Follow(shape.Element(), value ? shape.Type().Access().target(value) : nullptr);
        case Form::NullableText:
            return {&shape, value && *static_cast<const NullableString*>(value) ? value : nullptr};
        default:
            return shape.MostDerived(value);
    }
}

const Type& BehindPointers(const Type& type) {
    auto leads = type.Kind() == TypeKind::Pointer || type.Kind() == TypeKind::Reference;
    return leads ? BehindPointers(*type.Element()) : type;
}

bool IsSequence(const Type& type) { return type.Kind() == TypeKind::List || type.Kind() == TypeKind::Array; }

template <class Visit>
void ForEachItem(const Type& type, const void* list, Visit&& visit) {
    auto& access = type.Access();
    for (size_t i = 0; i < access.listSize(list); ++i) visit(i, access.listAt(const_cast<void*>(list), i));
}

PropertyTree& AddTree(PropertyTree& parent, std::string key) {
    auto tree = std::make_shared<PropertyTree>();
    parent.AddPropertyTree(std::move(key), tree);
    return *tree;
}

void AddTypeName(PropertyTree& tree, const Type& type) {
    tree.AddProperty(std::string(EncodedTypeKey), type.QualifiedName());
}

bool IsPlain(const Type& declared) {
    auto& type = BehindPointers(declared);
    if (declared.Kind() == TypeKind::Reference || type.IsPrimitive()) return true;
    if (type.Kind() == TypeKind::Enum || type.Kind() == TypeKind::String) return true;
    return type.Kind() == TypeKind::Record && !type.IsAbstract() && type.Arguments().empty() &&
           &type != &TypeOf<Value>();
}

/// Calls `visit` for each field, except for fields that can't be stored, for example callbacks.
template <class Visit>
void ForEachStoredMember(const JsonShape& shape, Visit&& visit) {
    for (auto& member : shape.Members()) {
        auto support = GenericDataBuilder::GetSerializationSupportForField(*member.field);
        if (support != SerializationSupport::None) visit(member);
    }
}

/// Writes a value with the name of its type, because the reader can't know the type otherwise.
void Store(PropertyTree& tree, Actual value) {
    AddTypeName(tree, value.shape->Type());
    GenericDataBuilder::SerializeToGenericObject(tree, value.shape->Type(), value.object);
}

void FillMembers(PropertyTree& parent, const JsonShape& shape, const void* object);

void FillMember(PropertyTree& tree, const JsonShape::Member& member, const void* field) {
    auto [shape, value] = Follow(*member.shape, field);
    if (!value || shape->IsScalar()) {
        if (value && member.isGeneric)
            GenericDataBuilder::SerializeToGenericObject(tree, shape->Type(), value);
    } else if (IsSequence(shape->Type())) {
        if (member.namesType) {
            GenericDataBuilder::SerializeToGenericObject(tree, shape->Type(), value);
            return;
        }
        ForEachItem(shape->Type(), value, [&, shape = shape](size_t i, const void* item) {
            auto& itemTree = AddTree(tree, std::to_string(i));
            auto [itemShape, itemValue] = Follow(shape->Element(), item);
            if (itemValue) FillMembers(itemTree, *itemShape, itemValue);
        });
    } else if (member.namesType) {
        Store(tree, {shape, value});
    } else {
        FillMembers(tree, *shape, value);
    }
}

void FillMembers(PropertyTree& parent, const JsonShape& shape, const void* object) {
    ForEachStoredMember(shape, [&](const JsonShape::Member& member) {
        FillMember(AddTree(parent, member.field->Name()), member, member.field->In(object));
    });
}

}  // namespace

SerializationSupport GenericDataBuilder::GetSerializationSupportForField(const Field& field) {
    auto& type = field.FieldType();
    if (type.Kind() == TypeKind::Callback) return SerializationSupport::None;
    auto isPlainSequence = IsSequence(type) && type.ArrayRank() <= 1 && IsPlain(*type.Element());
    if (IsPlain(type) || isPlainSequence) return SerializationSupport::Engine;
    auto& object = BehindPointers(type);
    auto isGenericClass = object.Kind() == TypeKind::Record && !object.Arguments().empty();
    return isGenericClass || &object == &TypeOf<Value>() ? SerializationSupport::None
                                                         : SerializationSupport::CoreGeneric;
}

void GenericDataBuilder::FillGenericDataForObject(IGenericDataProvider& provider, const Type& type,
                                                  const void* object, PropertyTree::TreeRef parent) {
    auto [shape, value] = Follow(JsonShape::Of(type), object);
    if (!value) return;
    if (!parent) parent = provider.GenericData();
    FillMembers(*parent, *shape, value);
}

void GenericDataBuilder::SerializeToGenericObject(PropertyTree& parent, const Type& type,
                                                  const void* object) {
    auto [shape, value] = Follow(JsonShape::Of(type), object);
    if (!value) return;
    if (shape->IsScalar()) {
        parent.AddProperty(std::string(EncodedValueKey),
                           JsonSerializer::ObjectValueToString(shape->Type(), value));
    } else if (IsSequence(shape->Type())) {
        ForEachItem(shape->Type(), value, [&, shape = shape](size_t i, const void* item) {
            auto& tree = AddTree(parent, std::to_string(i));
            auto found = Follow(shape->Element(), item);
            found.object ? Store(tree, found) : Log::Warning("Array element is null");
        });
    } else if (shape->TypeForm() == Form::Dictionary) {
        shape->Type().Access().mapForEach(
            const_cast<void*>(value), [&, shape = shape](const void* key, const void* entry) {
                auto& tree = AddTree(parent, JsonSerializer::ObjectValueToString(shape->Key().Type(), key));
                auto found = Follow(shape->Element(), entry);
                if (found.object) Store(tree, found);
            });
    } else {
        ForEachStoredMember(*shape, [&](const JsonShape::Member& member) {
            auto& tree = AddTree(parent, member.field->Name());
            auto found = Follow(*member.shape, member.field->In(value));
            if (!found.object) return;
            auto isObject = !found.shape->IsScalar() && !IsSequence(found.shape->Type());
            if (isObject && member.namesType) AddTypeName(tree, found.shape->Type());
            SerializeToGenericObject(tree, found.shape->Type(), found.object);
        });
    }
}

}  // namespace Veltrane::Serialization
