#include "sdk/log/Log.h"

#include <atomic>
#include <memory>

#include "platform/core/EngineLog.h"
#include "platform/core/MainThread.h"
#include "platform/core/TypeRegistry.h"
#include "platform/resources/Resources.h"
#include "sdk/log/LoggerOutputs.h"
#include "sdk/log/RegisterTypes.h"

// The logger reads its settings from the configuration, whose code logs messages, too. Therefore, the
// logger's state decides where a message goes:
//
//     not created      A message on the main thread creates the logger, if the application exists. Any other
//                      message goes to the engine log.
//     being created    to the engine log
//     created          to the logger's outputs

namespace Veltrane {
namespace {

struct Made {
    FilteredLogger::Logger logger{std::make_shared<FilteredLogger::BuiltInOutputConfig>()};
    std::shared_ptr<void> configuration;
};

// Initialized at compile time and never destroyed, so that code may log before and after main().
constinit std::atomic<Made*> current{nullptr};
constinit std::atomic<bool> isConstructing{false};
constinit Log::Configure configure = nullptr;

void WriteToEngineLog(Severity severity, std::string_view message, Object* context) {
    FilteredLogger::EngineConsoleOutput().Log(message, 0, severity, context);
}

void ReadSettings(Made& made) {
    if (!configure || made.configuration || !Resources::Exists()) return;
    try {
        made.configuration = configure(made.logger);
    } catch (const std::exception& error) {
        EngineLog::Error(std::string("The logger does without the configuration: ") + error.what());
    }
}

}  // namespace

void Log::Create() {
    if (current || isConstructing) return;
    isConstructing = true;
    RegisterLogTypes(TypeRegistry::Instance());
    auto made = std::make_unique<Made>();
    ReadSettings(*made);
    current = made.release();
    isConstructing = false;
}

void Log::ConfigureWith(Configure function) {
    configure = function;
    // An earlier message may have created the logger without these settings.
    if (auto made = current.load()) ReadSettings(*made);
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

bool Log::AutogenerateCategories() {
    auto made = Find();
    return made && made->AutogenerateCategories();
}

void Log::SetAutogenerateCategories(bool value) {
    if (auto made = Find()) made->SetAutogenerateCategories(value);
}

FilteredLogger::Logger* FilteredLogger::Logger::OfProcess() {
    Veltrane::Log::Create();
    auto made = current.load();
    return made ? &made->logger : nullptr;
}

void Log::Reset() { delete current.exchange(nullptr); }

}  // namespace Veltrane
