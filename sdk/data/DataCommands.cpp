/*
 * Writes one property of the save data on behalf of an event action. Each command passes its
 * parameter object to a shared template, which finds the property by key through Core::Data and
 * sets the value. Registration adds the parameter classes as event components, and DataCommands as
 * a type whose methods carry the event attribute.
 */
#include "sdk/data/DataCommands.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/data/IDataService.h"
#include "sdk/log/EventMethodAttribute.h"

namespace Veltrane::Data {
namespace {

// Stored is the type under which the property is requested; Param supplies the key and the value.
// They can differ: the string command holds a std::string but asks for a NullableString property.
template <class Stored, class Param>
void Set(const Ref<Param>& param) {
    auto property = param && Core::Data ? Core::Data->GetProperty<Stored>(param->propertyKey) : nullptr;
    if (property) property->SetValue(param->propertyValue);
}

template <class Param>
void DescribeParam(TypeBuilder<Param>& type) {
    // Both parameter classes have these fields, so the former names are declared once for both.
    type.template Field<&Param::propertyKey>(FormerName{"prefKey"})
        .template Field<&Param::propertyValue>(FormerName{"prefValue"});
}

}  // namespace

void SetStringPropertyParam::Describe(TypeBuilder<SetStringPropertyParam>& type) { DescribeParam(type); }
void SetBoolPropertyParam::Describe(TypeBuilder<SetBoolPropertyParam>& type) { DescribeParam(type); }

void DataCommands::Describe(TypeBuilder<DataCommands>& type) {
    type.Method("SetStringProperty", &DataCommands::SetStringProperty, Events::EventMethodAttribute())
        .Method("SetBoolProperty", &DataCommands::SetBoolProperty, Events::EventMethodAttribute());
}

void DataCommands::SetStringProperty(Ref<SetStringPropertyParam> propertyParam) {
    Set<NullableString>(propertyParam);
}

void DataCommands::SetBoolProperty(Ref<SetBoolPropertyParam> propertyParam) { Set<bool>(propertyParam); }

void RegisterDataCommands(TypeRegistry& types) {
    using Events::EventParameterComponent;
    AddComponent<SetStringPropertyParam, EventParameterComponent>(types,
                                                                  "Veltrane.Data.SetStringPropertyParam");
    AddComponent<SetBoolPropertyParam, EventParameterComponent>(types, "Veltrane.Data.SetBoolPropertyParam");
    types.Add<DataCommands>("Veltrane.Data.DataCommands");
}

}  // namespace Veltrane::Data
