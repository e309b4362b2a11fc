#include "sdk/json/GenericDataWriter.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "sdk/json/JsonScalar.h"
#include "sdk/json/JsonUtility.h"

namespace Veltrane::Serialization {
namespace {

using Form = JsonShape::Form;

std::string TextAt(const PropertyTree& data, std::string_view key) {
    auto property = data.GetProperty(key);
    return property ? property->Value().value_or("") : "";
}

const JsonShape& BehindPointers(const JsonShape& shape) {
    auto leads = shape.TypeForm() == Form::Pointer || shape.TypeForm() == Form::Nullable;
    return leads ? BehindPointers(shape.Element()) : shape;
}

}  // namespace

void GenericDataWriter::WriteValue(const PropertyTree* data, const JsonShape& pointer, ValueFormat format,
                                   const std::string& path) {
    auto& shape = BehindPointers(pointer);
    std::shared_ptr<PropertyTree> found;
    if (!data) {
        found = provider.GetGenericData(path);
        data = found.get();
        format.namesType = true;
    }
    if (!data) {
        json += "null";
    } else if (shape.IsScalar()) {
        WriteScalar(*data, shape, format);
    } else if (shape.TypeForm() == Form::Dictionary) {
        WriteEntries(*data, shape.Element(), path);
    } else if (shape.TypeForm() == Form::List || shape.TypeForm() == Form::Array) {
        WriteItems(*data, shape.Element(), format, path);
    } else {
        WriteObject(*data, shape, format, path);
    }
}

void GenericDataWriter::WriteScalar(const PropertyTree& data, const JsonShape& shape, ValueFormat format) {
    auto text = TextAt(data, EncodedValueKey);
    auto isBoolean = shape.TypeForm() == Form::Boolean;
    if (shape.TypeForm() == Form::Enum) {
        int64_t value = 0;  // large enough for every enumeration
        JsonScalar::Parse(shape, text, &value);
        if (shape.IsText() || format.isText) {
            JsonUtility::AppendQuoted(json, JsonSerializer::ObjectValueToString(shape.Type(), &value));
        } else {
            json += NumberText(JsonScalar::EnumNumber(shape.Type(), &value));
        }
    } else if (isBoolean || (shape.Type().IsPrimitive() && shape.TypeForm() != Form::Char) ||
               shape.TypeForm() == Form::Decimal) {
        json += !text.empty() ? text : isBoolean ? "false" : "0";
    } else {
        JsonUtility::AppendQuoted(json, text.empty() && shape.TypeForm() == Form::Char ? "0" : text);
    }
}

void GenericDataWriter::WriteObject(const PropertyTree& data, const JsonShape& declared, ValueFormat format,
                                    const std::string& path) {
    auto typeName = TextAt(data, EncodedTypeKey);
    auto namesType = format.namesType || declared.NamesType();
    if (namesType && typeName.empty()) {
        json += "null";
        return;
    }
    auto type = typeName.empty() ? nullptr : TypeRegistry::Instance().FindIncludingFormerNames(typeName);
    auto& shape = type ? JsonShape::Of(*type) : declared;
    json += '{';
    bool isFirst = true;
    if (namesType) {
        json.append("\"").append(EncodedTypeKey).append("\":");
        JsonUtility::AppendQuoted(json, typeName);
        isFirst = false;
    }
    for (auto& member : shape.Members()) {
        auto& name = member.field->Name();
        auto subtree = data.PropertyTrees().Find(name);
        if (!subtree || args.Skips(member.field->Markers())) continue;
        if (!isFirst) json += ',';
        isFirst = false;
        json += member.openedKey;
        WriteValue(subtree->get(), *member.shape, member, path + '/' + name);
    }
    json += '}';
}

void GenericDataWriter::WriteItems(const PropertyTree& data, const JsonShape& element, ValueFormat format,
                                   const std::string& path) {
    json += '[';
    for (size_t i = 0; i < data.PropertyTrees().size(); ++i) {
        if (i > 0) json += ',';
        auto index = std::to_string(i);
        auto item = data.PropertyTrees().Find(index);
        WriteValue(item ? item->get() : nullptr, element, format, path + '/' + index);
    }
    json += ']';
}

void GenericDataWriter::WriteEntries(const PropertyTree& data, const JsonShape& element,
                                     const std::string& path) {
    json += '{';
    size_t number = 0;
    for (auto [key, subtree] : data.PropertyTrees()) {
        if (++number > 1) json += ',';
        JsonUtility::AppendQuoted(json, key);
        json += ':';
        WriteValue(subtree.get(), element, {false, BehindPointers(element).Type().IsAbstract()},
                   path + '/' + std::to_string(number));
    }
    json += '}';
}

}  // namespace Veltrane::Serialization
