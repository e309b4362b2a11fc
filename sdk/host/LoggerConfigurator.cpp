#include "sdk/host/LoggerConfigurator.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/core/ServiceAttributes.h"

namespace Veltrane {

void ILoggerConfiguratorService::Describe(TypeBuilder<ILoggerConfiguratorService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/loggerConfiguratorServiceType",
                                      "Veltrane.FilteredLoggerConfigurator.LoggerConfiguratorService"})
        .With(ServiceInitializationConfigurationAttribute{true});
}

namespace FilteredLoggerConfigurator {
namespace {

constinit LoggerConfiguratorOutputLoader* currentLoader = nullptr;

template <class T>
void Append(std::vector<T>& all, const std::vector<T>& more) {
    all.insert(all.end(), more.begin(), more.end());
}

}  // namespace

void BuildFilterSettings::Describe(TypeBuilder<BuildFilterSettings>& type) {
    type.Field<&BuildFilterSettings::outputType>()
        .Field<&BuildFilterSettings::typeFilter>()
        .Field<&BuildFilterSettings::autogenerateCategories>();
}

void CategoryGroup::Describe(TypeBuilder<CategoryGroup>& type) {
    type.Field<&CategoryGroup::name>().Field<&CategoryGroup::categories>();
}

void LoggerConfiguratorConfigNode::Describe(TypeBuilder<LoggerConfiguratorConfigNode>& type) {
    type.Field<&LoggerConfiguratorConfigNode::releaseBuildFilterSettings>()
        .Field<&LoggerConfiguratorConfigNode::devBuildFilterSettings>()
        .Field<&LoggerConfiguratorConfigNode::editorFilterSettings>()
        .Field<&LoggerConfiguratorConfigNode::predefinedCategories>()
        .Field<&LoggerConfiguratorConfigNode::customCategories>()
        .Field<&LoggerConfiguratorConfigNode::groupedCategories>();
}

std::vector<CategoryConfig> LoggerConfiguratorConfigNode::Categories() const {
    auto all = predefinedCategories.categories;
    Append(all, customCategories);
    for (auto& group : groupedCategories) Append(all, group.categories);
    return all;
}

const Type* LoggerConfiguratorConfigNode::OutputProviderType() const {
    return TypeRegistry::Instance().FindIncludingFormerNames(CurrentBuildFilterSettings().outputType);
}

LoggerConfiguratorOutputLoader::LoggerConfiguratorOutputLoader() { currentLoader = this; }

LoggerConfiguratorOutputLoader::~LoggerConfiguratorOutputLoader() { currentLoader = nullptr; }

LoggerConfiguratorOutputLoader* LoggerConfiguratorOutputLoader::Current() { return currentLoader; }

LoggerConfiguratorOutputLoader::ConfigRef LoggerConfiguratorOutputLoader::Load() {
    configNode = ConfigTools::LoadConfig()->GetConfigNode<LoggerConfiguratorConfigNode>();
    updates = configNode->UpdatedExternally.Add(
        [this] { LoggerOutputConfigChangedFrom.Raise(configNode, configNode); });
    return configNode;
}

void LoggerConfiguratorOutputLoader::Reload() {
    auto old = configNode;
    if (Load() != old) LoggerOutputConfigChangedFrom.Raise(configNode, old);
}

std::shared_ptr<FilteredLogger::ILoggerOutputConfig> LoggerConfiguratorService::LoggerOutputConfig() const {
    return currentLoader ? currentLoader->ConfigNode() : nullptr;
}

void LoggerConfiguratorService::Describe(TypeBuilder<LoggerConfiguratorService>& type) {
    type.With(RequiredServicesAttribute())
        .FormerlyKnownAs("FilteredLoggerConfigurator.LoggerConfigurator")
        .FormerlyKnownAs("FilteredLoggerConfigurator.LoggerConfiguratorService");
}

void LoggerConfiguratorService::Initialize(std::function<void(bool succeeded)> callback) {
    // When the SDK starts again, the configuration has a new node. The logger must switch to it, because
    // patches no longer change the old one.
    if (currentLoader) currentLoader->Reload();
    callback(true);
}

void RegisterLoggerConfigurator(TypeRegistry& types) {
    types.Add<LoggerConfiguratorConfigNode>(
        "Veltrane.FilteredLoggerConfigurator.LoggerConfiguratorConfigNode");
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
    types.Add<LoggerOutputConfig, LoggerConfiguratorConfigNode>(
        "Veltrane.FilteredLoggerConfigurator.LoggerOutputConfig");
#pragma GCC diagnostic pop
    types.AddInterface<ILoggerConfiguratorService, ICoreService>("Veltrane.ILoggerConfiguratorService");
    types.Add<LoggerConfiguratorService, AsyncCoreService, ILoggerConfiguratorService>(
        "Veltrane.FilteredLoggerConfigurator.LoggerConfiguratorService");
    types.Add<LoggerConfiguratorOutputLoader, FilteredLogger::ILoggerOutputConfigLoader>(
        "Veltrane.FilteredLoggerConfigurator.LoggerConfiguratorOutputLoader");
}

}  // namespace FilteredLoggerConfigurator
}  // namespace Veltrane
