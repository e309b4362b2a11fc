#pragma once

#include <string>

#include "sdk/events/EventParameterComponent.h"

namespace Veltrane::Data {

/// The argument of a method of DataCommands: the key of a property, and its new value.
template <class T>
class SetPropertyParam : public Events::EventParameterComponent {
public:
    std::string propertyKey;
    T propertyValue{};
};

class SetStringPropertyParam : public SetPropertyParam<std::string> {
public:
    static void Describe(TypeBuilder<SetStringPropertyParam>& type);
};

class SetBoolPropertyParam : public SetPropertyParam<bool> {
public:
    static void Describe(TypeBuilder<SetBoolPropertyParam>& type);
};

/// Methods that change save data. Designers can choose them as actions of an event (see EventAction). They do
/// nothing if the data service isn't running, or if the property has another type.
class DataCommands {
public:
    static void Describe(TypeBuilder<DataCommands>& type);
    static void SetStringProperty(Ref<SetStringPropertyParam> propertyParam);
    static void SetBoolProperty(Ref<SetBoolPropertyParam> propertyParam);
};

}  // namespace Veltrane::Data
