#pragma once

#include <string>

#include "sdk/json/GenericData.h"
#include "sdk/json/JsonSerializer.h"
#include "sdk/json/JsonShape.h"
#include "sdk/json/PropertyTree.h"

namespace Veltrane::Serialization {

/// Writes members of a configuration node from its generic data, as if their values stood in the fields.
class GenericDataWriter {
public:
    /// What the markers of the field ask for.
    struct Manner {
        Manner(const JsonShape::Member& member) : isText(member.isText), namesType(member.namesType) {}
        Manner(bool isText, bool namesType) : isText(isText), namesType(namesType) {}
        bool isText, namesType;
    };

    GenericDataWriter(std::string& json, IGenericDataProvider& provider, const JsonSerializationArgs& args)
        : json(json), provider(provider), args(args) {}

    /// Without data the provider is asked for what stands at the path; nothing there is null.
    void WriteValue(const PropertyTree* data, const JsonShape& shape, Manner manner, const std::string& path);

private:
    void WriteScalar(const PropertyTree& data, const JsonShape& shape, Manner manner);
    void WriteObject(const PropertyTree& data, const JsonShape& declared, Manner manner,
                     const std::string& path);
    void WriteItems(const PropertyTree& data, const JsonShape& element, Manner manner,
                    const std::string& path);
    void WriteEntries(const PropertyTree& data, const JsonShape& element, const std::string& path);

    std::string& json;
    IGenericDataProvider& provider;
    const JsonSerializationArgs& args;
};

}  // namespace Veltrane::Serialization
