#include "sdk/config/ObjectPatch.h"

#include <algorithm>
#include <optional>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"
#include "sdk/json/Json.h"
#include "sdk/json/JsonDeserializer.h"
#include "sdk/json/JsonSerializer.h"
#include "sdk/json/JsonShape.h"
#include "sdk/log/Log.h"

namespace Veltrane {
namespace {

using Serialization::JsonDeserializer;
using Serialization::JsonProperty;
using Serialization::JsonShape;

/// How many elements a patch may add to a list. More would be a mistake or an attack that exhausts the
/// memory.
constexpr int64_t MostNewElements = 10'000;

// The functions below patch a value of an object. `fresh` points to the same value in a second object, which
// was read from the patched configuration (see PatchObject()). It is null if there is no such object or
// value.

void PatchValue(const Type& type, void* value, const PropertyTree::TreeRef& patch, const void* fresh);

bool IsNullText(const NullableString& text) { return !text || ToLower(*text) == "null"; }

void SetNull(const Type& type, void* value) {
    if (type.Access().setTarget) return type.Access().setTarget(value, nullptr);
    type.Access().destroy(value);
    type.Access().construct(value);
}

/// Sets a value from a text of the patch. An invalid text is logged and sets the value to zero, as reading
/// the configuration after a restart would.
void SetValue(const Type& type, void* value, const TextProperty& patch, std::string_view name,
              const void* fresh) {
    auto& text = patch.Value();
    if (IsNullText(text)) {
        auto canBeNone = type.Kind() == TypeKind::String || type.IsNullable();
        if (fresh && type.Access().assign && (!canBeNone || JsonProperty::IsAbsent(patch)))
            return type.Access().assign(value, fresh);
        if (canBeNone) return SetNull(type, value);
    }
    if (!JsonDeserializer::TryParseValueType(type, text.value_or("null"), value)) {
        Log::ErrorFormat("Can't parse and match type for field: {0} with value '{1}'", name, text);
    }
}

// Fields of objects

void PatchFields(const Type& type, void* object, const PropertyTree& patch, const void* fresh) {
    if (patch.Properties().Contains(Serialization::EncodedTypeKey))
        return;  // the patch names a type, but an existing object can't change its type
    auto find = [&](const std::string& key) {
        auto field = type.FindField(key);
        if (!field)
            Log::ErrorFormat("Could not find field `{0}` for object of type <{1}>", key, type.FullName());
        return field;
    };
    auto inFresh = [&](const Field& field) { return fresh ? field.In(fresh) : nullptr; };
    for (auto [key, subtree] : patch.PropertyTrees()) {
        if (auto field = find(key))
            PatchValue(field->FieldType(), field->In(object), subtree, inFresh(*field));
    }
    for (auto [key, property] : patch.Properties()) {
        if (auto field = find(key))
            SetValue(field->FieldType(), field->In(object), *property, key, inFresh(*field));
    }
}

// Lists and arrays: the patch's keys are indices

std::optional<size_t> PositionOf(const std::string& key, size_t size) {
    auto position = ParseInteger(key);
    if (position && *position >= 0 && *position < static_cast<int64_t>(size) + MostNewElements)
        return *position;
    Log::ErrorFormat("'{0}' is no position in a list of {1} elements. That part of the patch is ignored.",
                     key, size);
    return std::nullopt;
}

void PatchElements(const Type& type, void* list, const PropertyTree& patch, const void* fresh) {
    auto& access = type.Access();
    auto size = access.listSize(list);
    auto freshSize = fresh ? access.listSize(fresh) : 0;
    size_t needed = 0;
    std::vector<std::pair<size_t, PropertyTree::TreeRef>> subtrees;
    std::vector<std::pair<size_t, PropertyTree::PropertyRef>> values;
    auto take = [&](const std::string& key, auto& change, auto& changes) {
        auto position = PositionOf(key, size);
        if (!position) return;
        needed = std::max(needed, *position + 1);
        changes.emplace_back(*position, change);
    };
    for (auto [key, subtree] : patch.PropertyTrees()) take(key, subtree, subtrees);
    for (auto [key, property] : patch.Properties()) {
        auto isAbsent = JsonProperty::IsAbsent(*property);
        // Removing an element changes the indices of the elements after it, so copy the whole list from
        // `fresh`.
        if (isAbsent && fresh && access.assign) return access.assign(list, fresh);
        take(key, property, values);
    }

    if (needed > size) {
        if (!access.listResize) {
            Log::Error(
                "Dynamic expansion of arrays is not supported through reflection. Array will not be "
                "updated!");
            return;
        }
        access.listResize(list, needed);
    }
    auto& element = *type.Element();
    auto inFresh = [&](size_t position) {
        return position < freshSize ? access.listAt(const_cast<void*>(fresh), position) : nullptr;
    };
    for (auto& [position, subtree] : subtrees)
        PatchValue(element, access.listAt(list, position), subtree, inFresh(position));
    for (auto& [position, property] : values) {
        SetValue(element, access.listAt(list, position), *property, std::to_string(position),
                 inFresh(position));
    }
}

// Dictionaries: only existing entries are patched

void PatchEntries(const Type& type, void* dictionary, const PropertyTree& patch, const void* fresh) {
    auto& keyType = *type.Key();
    if (!keyType.IsPrimitive() && keyType.Kind() != TypeKind::String && keyType.Kind() != TypeKind::Enum) {
        Log::ErrorFormat(
            "Can't update contents in dictionary of type <{0}>. The key needs to be a string, enum, or a "
            "primitive",
            type.FullName());
        return;
    }
    auto key = keyType.Create();
    auto find = [&](const std::string& text, const void* in) -> void* {
        auto isKey = in && JsonDeserializer::TryParseValueType(keyType, text, key.get());
        return isKey ? type.Access().mapFind(const_cast<void*>(in), key.get()) : nullptr;
    };
    for (auto [text, subtree] : patch.PropertyTrees()) {
        if (auto entry = find(text, dictionary))
            PatchValue(*type.Element(), entry, subtree, find(text, fresh));
    }
    for (auto [text, property] : patch.Properties()) {
        auto entry = find(text, dictionary);
        if (!entry) continue;
        if (JsonProperty::IsAbsent(*property) && fresh && type.Access().assign)
            return type.Access().assign(dictionary, fresh);  // an entry was removed: copy all from `fresh`
        SetValue(*type.Element(), entry, *property, text, find(text, fresh));
    }
}

/// Applies a subtree of the patch to a field, a list element or a dictionary entry.
void PatchValue(const Type& type, void* value, const PropertyTree::TreeRef& patch, const void* fresh) {
    if (type.Kind() != TypeKind::Pointer && type.Kind() != TypeKind::Nullable) {
        return PatchObject(type, value, *patch, fresh);
    }
    auto& element = *type.Element();
    if (auto target = type.Access().target(value)) {
        PatchObject(element, target, *patch, fresh ? type.Access().target(fresh) : nullptr);
    } else {
        type.Access().setTarget(value, Serialization::Json::DeserializeFromPropertyTree(element, *patch));
    }
}

/// Returns the object's own type, which may derive from the declared type, and its address as that type.
std::pair<const Type*, void*> MostDerived(const Type& declared, void* object) {
    if (!declared.Access().mostDerived) return {&declared, object};
    auto [cppType, whole] = declared.Access().mostDerived(object);
    auto& type = TypeByCppType(*cppType, declared);
    return {&type, &type == &declared ? object : whole};
}

void PatchContent(const Type& declared, void* object, const PropertyTree& patch, const void* fresh) {
    switch (JsonShape::Of(declared).TypeForm()) {
        case JsonShape::Form::List:
            return PatchElements(declared, object, patch, fresh);
        case JsonShape::Form::Array:
            return PatchElements(declared, object, patch, fresh);
        case JsonShape::Form::Dictionary:
            return PatchEntries(declared, object, patch, fresh);
        case JsonShape::Form::Object:
        case JsonShape::Form::Custom:
            return PatchFields(declared, object, patch, fresh);
        default:
            // Texts and numbers have no parts to patch. A PropertyTree is a part of the configuration itself,
            // which is already patched.
            return;
    }
}

}  // namespace

void PatchObject(const Type& declared, void* object, const PropertyTree& patch, const void* fresh) {
    auto [type, whole] = MostDerived(declared, object);
    auto [freshType, freshWhole] =
        fresh ? MostDerived(declared, const_cast<void*>(fresh)) : std::pair(type, nullptr);
    auto node = static_cast<PatchedNode*>(type->Cast(whole, TypeOf<PatchedNode>()));
    if (node && !node->WantsExternalUpdates()) return;
    PatchContent(*type, whole, patch, freshType == type ? freshWhole : nullptr);
    if (node) node->RaiseUpdated();
}

}  // namespace Veltrane
