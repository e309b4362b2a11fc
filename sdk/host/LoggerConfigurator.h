#pragma once

#include <memory>
#include <string>
#include <vector>

#include "sdk/config/ConfigNode.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"
#include "sdk/log/Logger.h"

// The configuration says what is logged. Without a word from it a release build logs warnings and errors, a
// development build everything.

namespace Veltrane {

/// Other services start after this one: from then on the log is as the configuration wants it.
class ILoggerConfiguratorService : public virtual ICoreService {
public:
    /// What the logger follows at the moment, may be none.
    virtual std::shared_ptr<FilteredLogger::ILoggerOutputConfig> LoggerOutputConfig() const = 0;

    static void Describe(TypeBuilder<ILoggerConfiguratorService>& type);
};

namespace FilteredLoggerConfigurator {

using FilteredLogger::CategoryConfig;
using FilteredLogger::EverySeverity;

struct BuildFilterSettings {
    std::string outputType = "Veltrane.FilteredLogger.Output.EngineConsoleOutput";
    Severity typeFilter = EverySeverity;
    bool autogenerateCategories = true;  ///< false: category rules rest

    static void Describe(TypeBuilder<BuildFilterSettings>& type);
};

struct CategoryGroup {
    std::string name = "New Group";
    std::vector<CategoryConfig> categories;

    static void Describe(TypeBuilder<CategoryGroup>& type);
};

class LoggerConfiguratorConfigNode : public JsonConfigNode, public FilteredLogger::ILoggerOutputConfig {
public:
    BuildFilterSettings releaseBuildFilterSettings{.typeFilter = static_cast<Severity>(6),
                                                   .autogenerateCategories = false};
    BuildFilterSettings devBuildFilterSettings;
    BuildFilterSettings editorFilterSettings;  ///< read by tools only
    CategoryGroup predefinedCategories{.name = "Predefined Categories", .categories = {}};
    std::vector<CategoryConfig> customCategories;
    std::vector<CategoryGroup> groupedCategories;

    static bool IsReleaseBuild;  ///< which settings count

    /// Predefined ones first, then custom, then grouped.
    std::vector<CategoryConfig> Categories() const override;
    bool AutogenerateCategories() const override {
        return CurrentBuildFilterSettings().autogenerateCategories;
    }
    Severity TypeFilter() const override { return CurrentBuildFilterSettings().typeFilter; }
    const Type* OutputProviderType() const override;
    bool DisableBuiltInOutput() const override { return true; }

    static void Describe(TypeBuilder<LoggerConfiguratorConfigNode>& type);

private:
    const BuildFilterSettings& CurrentBuildFilterSettings() const {
        return IsReleaseBuild ? releaseBuildFilterSettings : devBuildFilterSettings;
    }
};

/// Keeps a logger as the configuration says, through every patch.
class LoggerConfiguratorOutputLoader {
public:
    /// Throws FormatError when the shipped configuration is damaged.
    explicit LoggerConfiguratorOutputLoader(FilteredLogger::Logger& logger);
    ~LoggerConfiguratorOutputLoader();
    static LoggerConfiguratorOutputLoader* Current();  ///< the logger's, may be none

    void Load();  ///< does nothing while the configuration still knows the node
    const std::shared_ptr<LoggerConfiguratorConfigNode>& ConfigNode() const { return configNode; }

private:
    FilteredLogger::Logger& logger;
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
