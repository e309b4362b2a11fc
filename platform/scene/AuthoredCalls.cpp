#include "platform/scene/AuthoredCalls.h"

#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"

namespace platform {
namespace {

bool RunOnObject(const AuthoredCalls::Call& call, std::span<const Value> arguments) {
    auto isKnown = call.operation == AuthoredCalls::SetActive && arguments.size() == 1;
    if (!isKnown || !arguments[0].Is<bool>()) return false;
    call.target->SetActive(arguments[0].As<bool>());
    return true;
}

bool RunOnClass(const AuthoredCalls::Call& call, std::span<const Value> arguments) {
    auto type = TypeRegistry::Instance().FindIncludingFormerNames(call.className);
    auto method = type ? type->FindMethodFor(call.operation, arguments) : nullptr;
    if (!method || !method->IsStatic()) return false;
    method->Invoke(nullptr, arguments.first(method->Parameters().size()));
    return true;
}

}  // namespace

void AuthoredCalls::Describe(TypeBuilder<AuthoredCalls>& type) { type.Field<&AuthoredCalls::calls>(); }

void AuthoredCalls::Call::Describe(TypeBuilder<Call>& type) {
    type.Field<&Call::target>()
        .Field<&Call::component>()
        .Field<&Call::className>()
        .Field<&Call::operation>()
        .Field<&Call::arguments>();
}

void AuthoredCalls::Run(const Value& carried) const {
    for (auto& call : std::vector(calls)) {  // a copy, as a call may change the list
        std::span<const Value> arguments = call.arguments;
        if (arguments.empty() && !carried.IsNull()) arguments = {&carried, 1};
        if (!call.className.empty()) {
            if (!RunOnClass(call, arguments)) {
                EngineLog::Error("'" + call.className + "' has no operation '" + call.operation +
                                 "' to call.");
            }
            continue;
        }
        if (!call.target || (call.component.Held() && !call.component)) {
            EngineLog::Warning("The target of the call '" + call.operation + "' is gone.");
            continue;
        }
        auto isRun = call.component ? call.component->CallByName(call.operation, arguments)
                                    : RunOnObject(call, arguments);
        if (!isRun) {
            EngineLog::Error(
                "'" + call.target->Name() + "' has no operation '" + call.operation + "' to call.",
                call.target);
        }
    }
}

}  // namespace platform
