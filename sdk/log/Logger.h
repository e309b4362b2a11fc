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

/// A filter that accepts all severities, even ones that may be added later. Don't change the number: stored
/// configurations contain it.
constexpr auto EverySeverity = static_cast<Severity>(0x7FFFFFFF);

/// A filter rule for the messages of one namespace, class or method. If several rules match a message, only
/// the most specific one is used.
struct CategoryConfig {
    std::string category;  ///< for example "Veltrane.UI.UIService"
    Severity logTypeFilter = EverySeverity;
    uint32_t minimumPriority = 0;
    bool readOnlyCategory = false;  ///< for editing tools; the logger ignores it

    /// Returns a filter that accepts the severities whose argument is true.
    static Severity EvaluateSeverityFilter(bool logInfo, bool logWarning, bool logError);
    /// The same, with the values for info, warning and error in a list. Throws if it has fewer than three.
    static Severity EvaluateSeverityFilter(std::span<const bool> severityStates);

    static void Describe(TypeBuilder<CategoryConfig>& type);
};

/// Writes log messages somewhere, for example to the console. Log() must be thread-safe: it is called on the
/// thread that logs.
class ILoggerOutput {
public:
    virtual ~ILoggerOutput() = default;
    virtual void Log(std::string_view message, uint32_t priority, Severity severity, Object* context) = 0;
};

/// Settings for an output of the logger. The logger reads them only in AddConfig(). To apply later changes,
/// remove the object and add it again.
class ILoggerOutputConfig {
public:
    virtual ~ILoggerOutputConfig() = default;
    /// Rules that are used while Logger::AutogenerateCategories() is true.
    virtual std::vector<CategoryConfig> Categories() const = 0;
    virtual Severity TypeFilter() const = 0;
    /// The class of the output, which implements ILoggerOutput. Configurations with the same class share one
    /// output.
    virtual const Type* OutputProviderType() const = 0;
    virtual bool DisableBuiltInOutput() const = 0;
};

/// Adds an output to the logger, so that a module can log to a place of its own. Implement this interface in
/// a class with a default constructor, and register the class. Log::Create() creates one object of each such
/// class.
class ILoggerOutputConfigLoader {
public:
    using ConfigRef = std::shared_ptr<ILoggerOutputConfig>;

    virtual ~ILoggerOutputConfigLoader() = default;
    virtual ConfigRef Load() = 0;  ///< called once by the logger; null adds no output
    /// Whether messages are filtered by category. If any loader returns true, the categories of all outputs
    /// are used.
    virtual bool AutogenerateCategories() const = 0;

    /// Raise it to replace the output's configuration: pass the new and the old one. Either may be null. If
    /// both are the same object, the logger reads its settings again.
    Signal<const ConfigRef&, const ConfigRef&> LoggerOutputConfigChangedFrom;
};

/// Passes each message to the outputs whose filters accept it. If no output accepts the message's severity,
/// this costs only one test.
class Logger {
public:
    /// The built-in output is used as long as no other configuration disables it.
    explicit Logger(std::shared_ptr<ILoggerOutputConfig> builtInOutput);

    void AddConfig(std::shared_ptr<ILoggerOutputConfig> config);  ///< main thread only, like RemoveConfig()
    void RemoveConfig(const ILoggerOutputConfig& config);

    void Log(std::string_view message, uint32_t priority, Severity severity, Object* context,
             const LogSite& site) const;
    void Log(MessageBuilder builder, uint32_t priority, Severity severity, Object* context,
             const LogSite& site) const;
    /// Whether the main output accepts the message. This is the built-in output or, if that is disabled, the
    /// output of the first configuration that disables it.
    bool CanDisplayLog(uint32_t priority, Severity severity, const LogSite& site) const;
    /// Whether the output of this configuration accepts the message. True if the configuration wasn't added.
    bool CanDisplayLog(const ILoggerOutputConfig& config, uint32_t priority, Severity severity,
                       const LogSite& site = LogSite::current()) const;

    /// Whether messages are filtered by category. If false, the category rules of all outputs are ignored.
    bool AutogenerateCategories() const { return autogenerateCategories; }
    void SetAutogenerateCategories(bool value) { autogenerateCategories = value; }

    static Logger* OfProcess();  ///< the logger of Veltrane::Log; null while it is being created

private:
    struct OutputConfiguration {
        std::shared_ptr<ILoggerOutputConfig> config;
        const Type* outputType;
        std::shared_ptr<ILoggerOutput> output;
        Severity typeFilter;
        bool disablesBuiltIn;
        std::vector<CategoryConfig> sortedCategories;  ///< most specific rules first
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

    // The list is replaced, never changed, because other threads may still log with the old one.
    mutable SpinLock lock;
    std::shared_ptr<const Entries> entries;
    std::atomic<int32_t> wantedSeverities{0};
    std::atomic<bool> autogenerateCategories{false};
};

}  // namespace FilteredLogger
}  // namespace Veltrane
