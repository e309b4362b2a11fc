#pragma once

#include <atomic>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Signal.h"
#include "platform/core/Type.h"
#include "sdk/log/Log.h"

namespace platform {
template <class T>
class TypeBuilder;
}

namespace Veltrane {

namespace FilteredLogger {

/// Lets every severity through, those that are yet to come too: how configurations write it.
constexpr auto EverySeverity = static_cast<Severity>(0x7FFFFFFF);

/// A rule for the messages of one namespace, class or method. The most specific rule that fits decides.
struct CategoryConfig {
    std::string category;  ///< "Veltrane.UI.UIService"
    Severity logTypeFilter = EverySeverity;
    uint32_t minimumPriority = 0;
    bool readOnlyCategory = false;  ///< a hint for editing tools

    /// The mask for a filter's three switches.
    static Severity EvaluateSeverityFilter(bool logInfo, bool logWarning, bool logError);
    static Severity EvaluateSeverityFilter(std::span<const bool> severityStates);  ///< in the same order

    static void Describe(TypeBuilder<CategoryConfig>& type);
};

/// Where messages go. Called from every thread that logs.
class ILoggerOutput {
public:
    virtual ~ILoggerOutput() = default;
    virtual void Log(std::string_view message, uint32_t priority, Severity severity, Object* context) = 0;
};

/// Asked once, when it is added to the logger: whoever changes it removes it and adds it again.
class ILoggerOutputConfig {
public:
    virtual ~ILoggerOutputConfig() = default;
    virtual std::vector<CategoryConfig> Categories() const = 0;
    virtual bool AutogenerateCategories() const = 0;  ///< whether it wants rules to count, see Logger
    virtual Severity TypeFilter() const = 0;
    /// The ILoggerOutput to make; one serves all who name it.
    virtual const Type* OutputProviderType() const = 0;
    virtual bool DisableBuiltInOutput() const = 0;
};

/// Hands each message to the outputs whose filters accept it. A message that nobody wants costs one test.
class Logger {
public:
    /// The built-in output is there unless another configuration disables it.
    explicit Logger(std::shared_ptr<ILoggerOutputConfig> builtInOutput);

    void AddConfig(std::shared_ptr<ILoggerOutputConfig> config);  ///< main thread only, like removing
    void RemoveConfig(const ILoggerOutputConfig& config);

    void Log(std::string_view message, uint32_t priority, Severity severity, Object* context,
             const LogSite& site) const;
    void Log(MessageBuilder builder, uint32_t priority, Severity severity, Object* context,
             const LogSite& site) const;
    bool CanDisplayLog(uint32_t priority, Severity severity, const LogSite& site) const;
    /// Whether the output of this configuration would take it; true for one that was not added.
    bool CanDisplayLog(const ILoggerOutputConfig& config, uint32_t priority, Severity severity,
                       const LogSite& site = LogSite::current()) const;

    /// Whether messages have categories: without them all rules rest. Follows the configurations, one that
    /// wants them is enough, until it is set; after their next change again.
    bool AutogenerateCategories() const { return autogenerateCategories; }
    void SetAutogenerateCategories(bool value) { autogenerateCategories = value; }

    static Logger* OfProcess();  ///< which Veltrane::Log writes to; none while it is being made

private:
    struct OutputConfiguration {
        std::shared_ptr<ILoggerOutputConfig> config;
        const Type* outputType;
        std::shared_ptr<ILoggerOutput> output;
        Severity typeFilter;
        bool disablesBuiltIn;
        bool wantsCategories;
        std::vector<CategoryConfig> sortedCategories;  ///< the deepest first
    };
    using Entry = std::shared_ptr<const OutputConfiguration>;
    using Entries = std::vector<Entry>;

    std::shared_ptr<const Entries> Current() const;
    void Replace(Entries entries);
    Entry MakeEntry(std::shared_ptr<ILoggerOutputConfig> config) const;
    bool Accepts(const OutputConfiguration& entry, uint32_t priority, Severity severity,
                 const LogSite& site) const;
    template <class MakeText>
    void Write(MakeText&& makeText, uint32_t priority, Severity severity, Object* context,
               const LogSite& site) const;

    Entry builtIn;

    // Never changed, only replaced: others may be logging through the old list.
    mutable SpinLock lock;
    std::shared_ptr<const Entries> entries;
    std::atomic<int32_t> wantedSeverities{0};
    std::atomic<bool> autogenerateCategories{false};
};

}  // namespace FilteredLogger
}  // namespace Veltrane
