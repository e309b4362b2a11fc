#pragma once

#include <string>

#include "sdk/json/GenericData.h"
#include "sdk/json/JsonSerializer.h"
#include "sdk/json/JsonShape.h"
#include "sdk/json/PropertyTree.h"

namespace Veltrane::Serialization {

/// Writes the generic data of a configuration node as JSON text, in the same form as if the values were
/// stored in the node's fields.
class GenericDataWriter {
public:
    /// How to write a value, according to the markers of its field. See JsonShape::Member.
    struct ValueFormat {
        ValueFormat(const JsonShape::Member& member) : isText(member.isText), namesType(member.namesType) {}
        ValueFormat(bool isText, bool namesType) : isText(isText), namesType(namesType) {}
        bool isText, namesType;
    };

    GenericDataWriter(std::string& json, IGenericDataProvider& provider, const JsonSerializationArgs& args)
        : json(json), provider(provider), args(args) {}

    /// Writes `data`. If `data` is null, writes the provider's generic data at `path` instead. If that is
    /// missing, too, writes the JSON value null.
    void WriteValue(const PropertyTree* data, const JsonShape& shape, ValueFormat format,
                    const std::string& path);

private:
    void WriteScalar(const PropertyTree& data, const JsonShape& shape, ValueFormat format);
    void WriteObject(const PropertyTree& data, const JsonShape& declared, ValueFormat format,
                     const std::string& path);
    void WriteItems(const PropertyTree& data, const JsonShape& element, ValueFormat format,
                    const std::string& path);
    void WriteEntries(const PropertyTree& data, const JsonShape& element, const std::string& path);

    std::string& json;
    IGenericDataProvider& provider;
    const JsonSerializationArgs& args;
};

}  // namespace Veltrane::Serialization
