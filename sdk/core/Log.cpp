#include "sdk/core/Log.h"

#include <atomic>
#include <memory>
#include <optional>

#include "platform/core/EngineLog.h"
#include "platform/core/MainThread.h"
#include "platform/core/TypeRegistry.h"
#include "platform/resources/Resources.h"
#include "sdk/core/LoggerConfigurator.h"
#include "sdk/core/LoggerOutputs.h"
#include "sdk/core/RegisterTypes.h"

// The logger reads its settings from the configuration, whose code logs. So it passes through three states,
// and messages find their way in each:
//
//     none     the first message on the main thread makes it, once there is an application object
//     making   the engine log
//     made     the logger's outputs

namespace Veltrane {
namespace {

struct Made {
    FilteredLogger::Logger logger{std::make_shared<FilteredLogger::BuiltInOutputConfig>()};
    std::optional<FilteredLoggerConfigurator::LoggerConfiguratorOutputLoader> configured;
};

// Valid before anything runs and after everything has ended.
constinit std::atomic<Made*> current{nullptr};
constinit std::atomic<bool> isConstructing{false};

void WriteToEngineLog(Severity severity, std::string_view message, Object* context) {
    FilteredLogger::EngineConsoleOutput().Log(message, 0, severity, context);
}

}  // namespace

void Log::Create() {
    if (current || isConstructing) return;
    isConstructing = true;
    RegisterCoreTypes(
        TypeRegistry::Instance());  // outputs are found by name; nobody may have done it so early
    auto made = std::make_unique<Made>();
    try {
        if (Resources::Exists()) made->configured.emplace(made->logger);
    } catch (const std::exception& error) {
        EngineLog::Error(std::string("The logger does without the configuration: ") + error.what());
    }
    current = made.release();
    isConstructing = false;
}

FilteredLogger::Logger* Log::Find() {
    if (auto made = current.load(std::memory_order_acquire)) return &made->logger;
    if (!Resources::Exists() || !MainThread::Exists() || !MainThread::Current().IsHere()) return nullptr;
    Create();
    auto made = current.load();
    return made ? &made->logger : nullptr;
}

void Log::Write(Severity severity, std::string_view message, uint32_t priority, Object* context,
                LogSite site) {
    if (auto made = Find()) {
        made->Log(message, priority, severity, context, site);
    } else {
        WriteToEngineLog(severity, message, context);
    }
}

void Log::Write(Severity severity, MessageBuilder builder, uint32_t priority, Object* context, LogSite site) {
    if (auto made = Find()) {
        made->Log(builder, priority, severity, context, site);
    } else {
        WriteToEngineLog(severity, builder(), context);
    }
}

bool Log::IsCreated() { return !isConstructing; }

bool Log::CanDisplayLog(uint32_t priority, Severity severity, LogSite site) {
    auto made = Find();
    return !made || made->CanDisplayLog(priority, severity, site);
}

void Log::AddConfig(std::shared_ptr<FilteredLogger::ILoggerOutputConfig> config) {
    Create();
    if (auto made = Find()) made->AddConfig(std::move(config));
}

void Log::RemoveConfig(const FilteredLogger::ILoggerOutputConfig& config) {
    if (auto made = Find()) made->RemoveConfig(config);
}

void Log::Reset() { delete current.exchange(nullptr); }

}  // namespace Veltrane
