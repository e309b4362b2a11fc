#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/events/EventParameterComponent.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Events {

/// Where a method's argument comes from.
enum class ParameterType : int32_t {
    EventDefined = 0,  ///< the value that a typed event carries
    Void = 1,
    Component = 2,
    String = 3,
    Float = 4,
    Int = 5,
    Bool = 6
};
void DescribeType(TypeBuilder<ParameterType>& type);

enum class ActionType : int32_t { Static = 0, Instance = 1 };
void DescribeType(TypeBuilder<ActionType>& type);

struct EventActionParameters {
    static void Describe(TypeBuilder<EventActionParameters>& type);

    Ref<EventParameterComponent> parametersComponent;
    std::string stringParameter;
    float floatParameter = 0;
    int32_t intParameter = 0;
    bool boolParameter = false;
};

/// A call that a designer set up by names: a public described method and what it gets. The names are looked
/// up by Initialize(), which also fixes the argument; what cannot be found does nothing.
class EventActionBase {
public:
    virtual ~EventActionBase() = default;

    ActionType actionType = ActionType::Instance;  ///< for the editor: the method itself knows
    std::string classType;
    std::string classMethod;
    ParameterType parameterType = ParameterType::EventDefined;
    Ref<Object> actionComponent;  ///< the target, or the scene object that has it as a component
    EventActionParameters parameters;

    virtual void Initialize();

    /// None when there is no such class, or no such method with exactly this parameter.
    static const Method* CreateMethodInfo(std::string_view classType, std::string_view methodName,
                                          ParameterType parameterType,
                                          const EventParameterComponent* parametersObject);
    static const Method* CreateMethodInfo(std::string_view classType, std::string_view methodName,
                                          const Type* parameterType);

protected:
    template <class T>
    static void DescribeFields(TypeBuilder<T>& type) {
        type.Field("actionType", &T::actionType)
            .Field("classType", &T::classType)
            .Field("classMethod", &T::classMethod)
            .Field("parameterType", &T::parameterType)
            .Field("actionComponent", &T::actionComponent)
            .Field("parameters", &T::parameters);
    }
    /// With a carried value. Former names of the class do not count here.
    void FindCarriedMethod(const Type& carried);
    /// When its target or its parameter component is gone, it is logged and skipped.
    void Invoke() const;

    const Method* method = nullptr;
    std::vector<Value> invokeParameters;

private:
    std::vector<Value> FixedArguments() const;
    void* FindTarget() const;  ///< as an object of the method's class
};

template <class... Carried>
class EventAction;

template <>
class EventAction<> : public EventActionBase {
public:
    static void Describe(TypeBuilder<EventAction>& type) { DescribeFields(type); }
    void Execute() const { Invoke(); }
};

/// May take the value that its event carries.
template <class T>
class EventAction<T> : public EventActionBase {
public:
    EventAction() = default;
    explicit EventAction(const EventAction<>& action) {  ///< as it was set up, not yet initialized
        actionType = action.actionType;
        classType = action.classType;
        classMethod = action.classMethod;
        parameterType = action.parameterType;
        actionComponent = action.actionComponent;
        parameters = action.parameters;
    }

    void Initialize() override {
        if (parameterType != ParameterType::EventDefined) return EventActionBase::Initialize();
        FindCarriedMethod(TypeOf<T>());
    }
    void Execute(const T& parameter) {
        if (parameterType == ParameterType::EventDefined) invokeParameters.assign(1, Value(parameter));
        Invoke();
    }
};

}  // namespace Veltrane::Events
