#pragma once

#include <string>

#include "sdk/events/EventParameterComponent.h"

namespace Veltrane::Data {

/// Names a saved property of type T and the value that it shall have.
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

/// What configured events can do with save data. Without it, and for a key that has a value of another type,
/// they do nothing.
class DataCommands {
public:
    static void Describe(TypeBuilder<DataCommands>& type);
    static void SetStringProperty(Ref<SetStringPropertyParam> propertyParam);
    static void SetBoolProperty(Ref<SetBoolPropertyParam> propertyParam);
};

}  // namespace Veltrane::Data
