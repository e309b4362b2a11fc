#include "sdk/log/Log.h"

#include <algorithm>
#include <atomic>
#include <memory>
#include <vector>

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

using FilteredLogger::ILoggerOutputConfigLoader;

struct Made {
    FilteredLogger::Logger logger{std::make_shared<FilteredLogger::BuiltInOutputConfig>()};
    std::vector<std::shared_ptr<ILoggerOutputConfigLoader>> loaders;
    size_t typesSearched = 0;  ///< number of registered types that were searched for loaders
};

// Initialized at compile time and never destroyed, so that code may log before and after main().
constinit std::atomic<Made*> current{nullptr};
constinit std::atomic<bool> isConstructing{false};

void WriteToEngineLog(Severity severity, std::string_view message, Object* context) {
    FilteredLogger::EngineConsoleOutput().Log(message, 0, severity, context);
}

void AddOutput(Made& made, const Type& type) {
    auto object = type.Create();
    auto loader =
        static_cast<ILoggerOutputConfigLoader*>(type.Cast(object.get(), TypeOf<ILoggerOutputConfigLoader>()));
    made.loaders.emplace_back(object, loader);
    loader->LoggerOutputConfigChangedFrom.Add([&made](auto& newConfig, auto& oldConfig) {
        if (oldConfig) made.logger.RemoveConfig(*oldConfig);
        if (newConfig) made.logger.AddConfig(newConfig);
        made.logger.SetAutogenerateCategories(
            std::ranges::any_of(made.loaders, [](auto& loader) { return loader->AutogenerateCategories(); }));
    });
    auto config = loader->Load();
    if (!config) return;
    made.logger.AddConfig(std::move(config));
    if (loader->AutogenerateCategories()) made.logger.SetAutogenerateCategories(true);
}

/// Adds the outputs of all loader classes that were registered since the last call.
void AddOutputs(Made& made) {
    if (!Resources::Exists()) return;  // the configuration is read from the program's files
    auto& types = TypeRegistry::Instance().All();
    while (made.typesSearched < types.size()) {
        auto& type = *types[made.typesSearched++];
        if (!type.CanCreate() || !type.IsAssignableTo(TypeOf<ILoggerOutputConfigLoader>())) continue;
        RunLogged([&] { AddOutput(made, type); }, "The logger does without an output: ");
    }
}

}  // namespace

void Log::Create() {
    if (isConstructing) return;
    isConstructing = true;
    auto made = current.load();
    if (!made) {
        RegisterLogTypes(TypeRegistry::Instance());
        made = new Made;
    }
    AddOutputs(*made);
    current = made;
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
