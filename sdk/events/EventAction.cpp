#include "sdk/events/EventAction.h"

#include "platform/core/TypeRegistry.h"
#include "platform/scene/SceneObject.h"
#include "sdk/json/ReflectionUtility.h"
#include "sdk/log/Log.h"

namespace Veltrane::Events {
namespace {

/// Casts the object to the wanted type. Returns null if it is of another type.
void* As(Object& object, const Type& wanted) {
    auto& type = RuntimeTypeOf(object);
    return type.IsAssignableTo(wanted) ? type.Cast(dynamic_cast<void*>(&object), wanted) : nullptr;
}

bool IsGone(const Value& argument) {
    auto type = argument.Type();
    return type && type->Kind() == TypeKind::Reference && !type->Access().referred(argument.Data());
}

}  // namespace

void DescribeType(TypeBuilder<ParameterType>& type) {
    type.Row("EventDefined", ParameterType::EventDefined)
        .Row("Void", ParameterType::Void)
        .Row("Component", ParameterType::Component)
        .Row("String", ParameterType::String)
        .Row("Float", ParameterType::Float)
        .Row("Int", ParameterType::Int)
        .Row("Bool", ParameterType::Bool);
}

void DescribeType(TypeBuilder<ActionType>& type) {
    type.Row("Static", ActionType::Static).Row("Instance", ActionType::Instance);
}

void EventParameterComponent::Describe(TypeBuilder<EventParameterComponent>& type) {
    type.Field<&EventParameterComponent::eventHost>();
}

void EventActionParameters::Describe(TypeBuilder<EventActionParameters>& type) {
    type.Field<&EventActionParameters::parametersComponent>()
        .Field<&EventActionParameters::stringParameter>()
        .Field<&EventActionParameters::floatParameter>()
        .Field<&EventActionParameters::intParameter>()
        .Field<&EventActionParameters::boolParameter>();
}

const Method* EventActionBase::CreateMethodInfo(std::string_view classType, std::string_view methodName,
                                                ParameterType parameterType,
                                                const EventParameterComponent* parametersObject) {
    switch (parameterType) {
        case ParameterType::Component:
            if (parametersObject)
                return CreateMethodInfo(classType, methodName, &RuntimeTypeOf(*parametersObject));
            Log::Error("Event definition error. Event cannot be initialized");
            return nullptr;
        case ParameterType::String:
            return CreateMethodInfo(classType, methodName, &TypeOf<std::string>());
        case ParameterType::Float:
            return CreateMethodInfo(classType, methodName, &TypeOf<float>());
        case ParameterType::Int:
            return CreateMethodInfo(classType, methodName, &TypeOf<int32_t>());
        case ParameterType::Bool:
            return CreateMethodInfo(classType, methodName, &TypeOf<bool>());
        default:
            return CreateMethodInfo(classType, methodName, nullptr);
    }
}

const Method* EventActionBase::CreateMethodInfo(std::string_view classType, std::string_view methodName,
                                                const Type* parameterType) {
    auto type = ReflectionUtility::GetTypeIncludingFormerNames(classType);
    return type ? type->FindMethod(methodName, {&parameterType, parameterType ? 1u : 0u}) : nullptr;
}

void EventActionBase::Initialize() {
    method = nullptr;
    if (!ReflectionUtility::GetTypeIncludingFormerNames(classType)) return;
    method = CreateMethodInfo(classType, classMethod, parameterType, parameters.parametersComponent);
    if (method) invokeParameters = FixedArguments();
}

std::vector<Value> EventActionBase::FixedArguments() const {
    switch (parameterType) {
        case ParameterType::Component:
            return {Value(parameters.parametersComponent)};
        case ParameterType::String:
            return {Value(parameters.stringParameter)};
        case ParameterType::Float:
            return {Value(parameters.floatParameter)};
        case ParameterType::Int:
            return {Value(parameters.intParameter)};
        case ParameterType::Bool:
            return {Value(parameters.boolParameter)};
        default:
            return {};
    }
}

void EventActionBase::FindCarriedMethod(const Type& carried) {
    method = nullptr;
    auto type = ReflectionUtility::GetType(classType);
    if (!type) {
        Log::Warning("Undefined action");
        return;
    }
    auto parameter = &carried;
    method = type->FindMethod(classMethod, {&parameter, 1});
}

void* EventActionBase::FindTarget() const {
    auto target = actionComponent.Get();
    if (!target) return nullptr;
    if (auto found = As(*target, method->DeclaringType())) return found;
    auto object = dynamic_cast<SceneObject*>(target);
    if (!object) return nullptr;
    for (auto& component : object->Components()) {
        auto found = component ? As(*component, method->DeclaringType()) : nullptr;
        if (found) return found;
    }
    return nullptr;
}

void EventActionBase::Invoke() const {
    if (!method) return;
    auto target = method->IsStatic() ? nullptr : FindTarget();
    if (!target && !method->IsStatic()) {
        Log::WarningFormat("The target of the action '{0}.{1}' is gone.", classType, classMethod);
        return;
    }
    if (!invokeParameters.empty() && IsGone(invokeParameters.front())) {
        Log::WarningFormat("The parameter component of the action '{0}.{1}' is gone.", classType,
                           classMethod);
        return;
    }
    method->Invoke(target, invokeParameters);
}

void RegisterEventAction(TypeRegistry& types) {
    types.Add<ParameterType>("Veltrane.Events.ParameterType");
    types.Add<ActionType>("Veltrane.Events.ActionType");
    types.Add<EventActionParameters>("Veltrane.Events.EventActionParameters");
}

}  // namespace Veltrane::Events
