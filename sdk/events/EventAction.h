#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/events/EventParameterComponent.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Events {

/// Where a method's argument comes from. All but the first two are set by the designer, in
/// EventActionParameters.
enum class ParameterType : int32_t {
    EventDefined = 0,  ///< the value given to Event<T>::Execute()
    Void = 1,          ///< the method has no parameter
    Component = 2,     ///< a component of a class derived from EventParameterComponent
    String = 3,
    Float = 4,
    Int = 5,
    Bool = 6
};
void DescribeType(TypeBuilder<ParameterType>& type);

enum class ActionType : int32_t { Static = 0, Instance = 1 };
void DescribeType(TypeBuilder<ActionType>& type);

/// The arguments that a designer can set. An action uses the one that its parameterType names.
struct EventActionParameters {
    static void Describe(TypeBuilder<EventActionParameters>& type);

    Ref<EventParameterComponent> parametersComponent;
    std::string stringParameter;
    float floatParameter = 0;
    int32_t intParameter = 0;
    bool boolParameter = false;
};

/// A method call that a designer has set up. It stores the name of the class, the name that the class's
/// Describe() gives the method, and the argument. Initialize() looks up the method and copies the argument.
/// If there is no such method, the action does nothing.
class EventActionBase {
public:
    virtual ~EventActionBase() = default;

    ActionType actionType = ActionType::Instance;  ///< for the editor only
    std::string classType;
    std::string classMethod;
    ParameterType parameterType = ParameterType::EventDefined;
    /// The object whose method is called, or the scene object that has the component to call. Not used for
    /// static methods.
    Ref<Object> actionComponent;
    EventActionParameters parameters;

    virtual void Initialize();

    /// Finds a method. Returns null if there is no such class, or if the class has no method of this name
    /// with exactly this parameter.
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
    /// Looks up the method that takes the event's value. `carried` is the type of this value. Unlike
    /// Initialize(), it finds the class only by its current name, not by a former one.
    void FindCarriedMethod(const Type& carried);
    /// Calls the method. If the target or the parameter component has been destroyed, only logs a warning.
    void Invoke() const;

    const Method* method = nullptr;
    std::vector<Value> invokeParameters;

private:
    std::vector<Value> FixedArguments() const;
    /// Returns the object to call, cast to the class that declares the method. Null if there is no such
    /// object, for example because it was destroyed.
    void* FindTarget() const;
};

template <class... Carried>
class EventAction;

template <>
class EventAction<> : public EventActionBase {
public:
    static void Describe(TypeBuilder<EventAction>& type) { DescribeFields(type); }
    void Execute() const { Invoke(); }
};

/// An action of an Event<T>, which can pass the event's value to its method.
template <class T>
class EventAction<T> : public EventActionBase {
public:
    EventAction() = default;
    /// Copies what the designer has set. Call Initialize() afterwards to look up the method.
    explicit EventAction(const EventAction<>& action) {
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
