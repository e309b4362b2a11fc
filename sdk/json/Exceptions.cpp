#include "sdk/json/Exceptions.h"

#include "platform/core/EngineLog.h"
#include "sdk/json/PropertyTree.h"

namespace Veltrane {
namespace {

struct Diagnostics {
    std::atomic<bool> throwExceptions{false};  // false until Initialize() has read the configuration
    std::shared_ptr<TextProperty> followed;
    ScopedConnection changes;
    Signal<const std::exception&> wouldThrow;

    void Evaluate() { throwExceptions = ToLower(followed->Value().value_or("")) == "true"; }
};

/// Never destroyed, because errors may occur until the very end of the process.
Diagnostics& TheDiagnostics() {
    static auto& diagnostics = *new Diagnostics();
    return diagnostics;
}

}  // namespace

void Exceptions::Initialize(const std::shared_ptr<PropertyTree>& tree) {
    auto& diagnostics = TheDiagnostics();
    auto value = tree ? tree->Properties().Find("throwExceptions") : nullptr;
    diagnostics.followed = value ? *value : std::make_shared<TextProperty>("true");
    diagnostics.changes =
        diagnostics.followed->ValueChanged().Add([](auto&) { TheDiagnostics().Evaluate(); });
    diagnostics.Evaluate();
}

bool Exceptions::ThrowsExceptions() { return TheDiagnostics().throwExceptions; }

Signal<const std::exception&>& Exceptions::WouldThrow() { return TheDiagnostics().wouldThrow; }

void Exceptions::LogInstead(const std::exception& error) {
    WouldThrow().Raise(error);
    EngineLog::Error(std::string("Exception has not been thrown! ") + error.what());
}

}  // namespace Veltrane
