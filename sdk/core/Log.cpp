#include "sdk/core/Log.h"

#include "platform/core/EngineLog.h"
#include "platform/core/MainThread.h"
#include "platform/core/TypeRegistry.h"
#include "platform/resources/Resources.h"
#include "sdk/core/LoggerOutputs.h"
#include "sdk/core/RegisterTypes.h"

#include <atomic>

// The logger reads its settings from the configuration, whose code logs. So it passes through three states,
// and messages find their way in each:
//
//     none     the first message on the main thread makes it, once there is an application object
//     making   the engine log
//     made     the logger's outputs

namespace Veltrane {
namespace {

// Valid before anything runs and after everything has ended.
constinit std::atomic<FilteredLogger::Logger*> logger{nullptr};
constinit std::atomic<bool> isConstructing{false};

void WriteToEngineLog(Severity severity, std::string_view message, Object* context) {
    FilteredLogger::EngineConsoleOutput().Log(message, 0, severity, context);
}

}  // namespace

FilteredLogger::Logger& Log::Make() {
    isConstructing = true;
    RegisterCoreTypes(
        TypeRegistry::Instance());  // outputs are found by name; nobody may have done it so early
    auto made =
        std::make_unique<FilteredLogger::Logger>(std::make_shared<FilteredLogger::BuiltInOutputConfig>());
    logger = made.get();
    isConstructing = false;
    return *made.release();
}

FilteredLogger::Logger* Log::Find() {
    if (auto made = logger.load(std::memory_order_acquire)) return made;
    auto canMake =
        Resources::Exists() && MainThread::Exists() && MainThread::Current().IsHere() && !isConstructing;
    return canMake ? &Make() : nullptr;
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

bool Log::IsCreated() {
    return !isConstructing;
}

bool Log::CanDisplayLog(uint32_t priority, Severity severity, LogSite site) {
    auto made = Find();
    return !made || made->CanDisplayLog(priority, severity, site);
}

void Log::AddConfig(std::shared_ptr<FilteredLogger::ILoggerOutputConfig> config) {
    auto made = Find();
    (made ? *made : Make()).AddConfig(std::move(config));
}

void Log::RemoveConfig(const FilteredLogger::ILoggerOutputConfig& config) {
    if (auto made = Find()) made->RemoveConfig(config);
}

void Log::Reset() {
    delete logger.exchange(nullptr);
}

}  // namespace Veltrane
