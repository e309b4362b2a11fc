#pragma once

#include <memory>
#include <string>
#include <vector>

#include "sdk/config/ConfigNode.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"
#include "sdk/log/Logger.h"
#include "sdk/util/Application.h"

// The configuration sets what is logged. By default, a release build logs warnings and errors, and a
// development build logs everything.

namespace Veltrane {

/// Applies the logger's configuration. Other services start after this one, so that the configuration applies
/// to their messages.
class ILoggerConfiguratorService : public virtual ICoreService {
public:
    /// The configuration that the logger uses at the moment, or null.
    virtual std::shared_ptr<FilteredLogger::ILoggerOutputConfig> LoggerOutputConfig() const = 0;

    static void Describe(TypeBuilder<ILoggerConfiguratorService>& type);
};

namespace FilteredLoggerConfigurator {

using FilteredLogger::CategoryConfig;
using FilteredLogger::EverySeverity;

/// What one kind of build logs, and where to.
struct BuildFilterSettings {
    std::string outputType = "Veltrane.FilteredLogger.Output.EngineConsoleOutput";
    Severity typeFilter = EverySeverity;
    /// If true, messages must also pass the rule for their category, see CategoryConfig. The logger then
    /// applies the rules of all its outputs.
    bool autogenerateCategories = true;

    static void Describe(TypeBuilder<BuildFilterSettings>& type);
};

/// A named list of rules for categories.
struct CategoryGroup {
    std::string name = "New Group";
    std::vector<CategoryConfig> categories;

    static void Describe(TypeBuilder<CategoryGroup>& type);
};

/// The logger's section of the configuration.
class LoggerConfiguratorConfigNode : public JsonConfigNode, public FilteredLogger::ILoggerOutputConfig {
public:
    BuildFilterSettings releaseBuildFilterSettings{.typeFilter = static_cast<Severity>(6),
                                                   .autogenerateCategories = false};
    BuildFilterSettings devBuildFilterSettings;
    BuildFilterSettings editorFilterSettings;  ///< used by tools only, not by the program
    CategoryGroup predefinedCategories{.name = "Predefined Categories", .categories = {}};
    std::vector<CategoryConfig> customCategories;
    std::vector<CategoryGroup> groupedCategories;

    /// All rules: first the predefined ones, then the custom ones, then those of the groups.
    std::vector<CategoryConfig> Categories() const override;
    bool AutogenerateCategories() const { return CurrentBuildFilterSettings().autogenerateCategories; }
    Severity TypeFilter() const override { return CurrentBuildFilterSettings().typeFilter; }
    const Type* OutputProviderType() const override;
    bool DisableBuiltInOutput() const override { return true; }

    static void Describe(TypeBuilder<LoggerConfiguratorConfigNode>& type);

private:
    const BuildFilterSettings& CurrentBuildFilterSettings() const {
        return Host::Application::IsDevelopmentBuild() ? devBuildFilterSettings : releaseBuildFilterSettings;
    }
};

/// An older name of LoggerConfiguratorConfigNode.
class [[deprecated("Use LoggerConfiguratorConfigNode instead.")]] LoggerOutputConfig
    : public LoggerConfiguratorConfigNode {};

/// Applies the configuration to the logger, and does so again whenever a patch has changed the configuration.
class LoggerConfiguratorOutputLoader : public FilteredLogger::ILoggerOutputConfigLoader {
public:
    LoggerConfiguratorOutputLoader();
    ~LoggerConfiguratorOutputLoader() override;
    static LoggerConfiguratorOutputLoader* Current();  ///< null until the logger has created it

    ConfigRef Load() override;  ///< throws FormatError when the shipped configuration is damaged
    void Reload();              ///< applies the configuration's current node, if it isn't in use already
    bool AutogenerateCategories() const override {
        return configNode && configNode->AutogenerateCategories();
    }
    const std::shared_ptr<LoggerConfiguratorConfigNode>& ConfigNode() const { return configNode; }

private:
    std::shared_ptr<LoggerConfiguratorConfigNode> configNode;
    ScopedConnection updates;
};

class LoggerConfiguratorService : public AsyncCoreService, public ILoggerConfiguratorService {
public:
    std::shared_ptr<FilteredLogger::ILoggerOutputConfig> LoggerOutputConfig() const override;

    static void Describe(TypeBuilder<LoggerConfiguratorService>& type);

private:
    void Initialize(std::function<void(bool succeeded)> callback) override;
    void Deinitialize(std::function<void()> callback) override { callback(); }
};

}  // namespace FilteredLoggerConfigurator
}  // namespace Veltrane

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::ILoggerConfiguratorService> LoggerConfigurator;
}
