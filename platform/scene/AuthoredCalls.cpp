#include "platform/scene/AuthoredCalls.h"

#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"

namespace platform {
namespace {

bool RunOnObject(const AuthoredCalls::Call& call, const Value& argument) {
    if (call.operation != AuthoredCalls::SetActive || !argument.Is<bool>()) return false;
    call.target->SetActive(argument.As<bool>());
    return true;
}

bool RunOnClass(const AuthoredCalls::Call& call, const Value& argument) {
    auto type = TypeRegistry::Instance().FindIncludingFormerNames(call.className);
    if (!type) return false;
    auto argumentType = argument.Type();
    auto method = argumentType ? type->FindMethod(call.operation, {&argumentType, 1}) : nullptr;
    auto takesArgument = method != nullptr;
    if (!method) method = type->FindMethod(call.operation, {});
    if (!method || !method->IsStatic()) return false;
    method->Invoke(nullptr, {&argument, takesArgument ? 1u : 0u});
    return true;
}

}  // namespace

void AuthoredCalls::Describe(TypeBuilder<AuthoredCalls>& type) { type.Field<&AuthoredCalls::calls>(); }

void AuthoredCalls::Call::Describe(TypeBuilder<Call>& type) {
    type.Field<&Call::target>()
        .Field<&Call::component>()
        .Field<&Call::className>()
        .Field<&Call::operation>()
        .Field<&Call::argument>();
}

void AuthoredCalls::Run(const Value& carried) const {
    for (auto& call : std::vector(calls)) {  // a call may change the list
        auto& argument = call.argument.IsNull() ? carried : call.argument;
        if (!call.className.empty()) {
            if (!RunOnClass(call, argument)) {
                EngineLog::Error("'" + call.className + "' has no operation '" + call.operation +
                                 "' to call.");
            }
            continue;
        }
        if (!call.target || (call.component.Held() && !call.component)) {
            EngineLog::Warning("The target of the call '" + call.operation + "' is gone.");
            continue;
        }
        auto isRun = call.component ? call.component->CallByName(call.operation, argument)
                                    : RunOnObject(call, argument);
        if (!isRun) {
            EngineLog::Error(
                "'" + call.target->Name() + "' has no operation '" + call.operation + "' to call.",
                call.target);
        }
    }
}

}  // namespace platform
