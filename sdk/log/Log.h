#pragma once

// The functions by which all modules log:
//
//     Log::Info("Activity Enter");
//     Log::WarningFormat("Key '{0}' not found in localization data for '{1}'", key, language);
//     Log::Info([&] { return Describe(tree); });   // called only if an output accepts the message
//
// The namespace, class and method that log a message are its categories, by which messages can be filtered.

#include <cstdint>
#include <memory>
#include <source_location>
#include <string>
#include <string_view>

#include "platform/core/Text.h"
#include "sdk/log/Namespaces.h"

namespace platform {

template <class T>
class TypeBuilder;
class Object;
}  // namespace platform

namespace Veltrane {

namespace FilteredLogger {
class Logger;
class ILoggerOutputConfig;
}  // namespace FilteredLogger

/// The severity of a message: Info, Warning or Error. In filters, severities are combined as bits.
enum class Severity : int32_t { None = 0, Info = 1, Warning = 2, Error = 4, All = 7 };
void DescribeType(platform::TypeBuilder<Severity>& type);

using LogSite = std::source_location;

/// A format string, and the place in the code that logs it.
struct LogFormat {
    template <class Text>
        requires std::is_convertible_v<const Text&, std::string_view>
    LogFormat(const Text& text, LogSite site = LogSite::current()) : text(text), site(site) {}
    std::string_view text;
    LogSite site;
};

/// Refers to a function that builds a message. The function is called once for each output that accepts the
/// message. It isn't copied, so a MessageBuilder must not outlive the call that it is passed to.
class MessageBuilder {
public:
    template <class Function>
        requires std::is_invocable_r_v<std::string, const Function&>
    MessageBuilder(const Function& function)
        : function(&function),
          call([](const void* at) -> std::string { return (*static_cast<const Function*>(at))(); }) {}
    std::string operator()() const { return call(function); }

private:
    const void* function;
    std::string (*call)(const void*);
};

/// The logger of the process, created with the first message on the main thread. Any thread may log. Until
/// there is a logger, for example before the application has started, messages go to the engine log.
class Log {
public:
    static void Info(std::string_view message, uint32_t priority = 0, Object* context = nullptr,
                     LogSite site = LogSite::current()) {
        Write(Severity::Info, message, priority, context, site);
    }
    static void Warning(std::string_view message, uint32_t priority = 0, Object* context = nullptr,
                        LogSite site = LogSite::current()) {
        Write(Severity::Warning, message, priority, context, site);
    }
    static void Error(std::string_view message, uint32_t priority = 0, Object* context = nullptr,
                      LogSite site = LogSite::current()) {
        Write(Severity::Error, message, priority, context, site);
    }
    static void Info(MessageBuilder builder, uint32_t priority = 0, Object* context = nullptr,
                     LogSite site = LogSite::current()) {
        Write(Severity::Info, builder, priority, context, site);
    }
    static void Warning(MessageBuilder builder, uint32_t priority = 0, Object* context = nullptr,
                        LogSite site = LogSite::current()) {
        Write(Severity::Warning, builder, priority, context, site);
    }
    static void Error(MessageBuilder builder, uint32_t priority = 0, Object* context = nullptr,
                      LogSite site = LogSite::current()) {
        Write(Severity::Error, builder, priority, context, site);
    }

    template <class... Args>
    static void InfoFormat(LogFormat format, const Args&... args) {
        WriteFormat(Severity::Info, 0, nullptr, format, args...);
    }
    template <class... Args>
    static void WarningFormat(LogFormat format, const Args&... args) {
        WriteFormat(Severity::Warning, 0, nullptr, format, args...);
    }
    template <class... Args>
    static void ErrorFormat(LogFormat format, const Args&... args) {
        WriteFormat(Severity::Error, 0, nullptr, format, args...);
    }
    /// Like InfoFormat(), WarningFormat() and ErrorFormat(), but with a priority and a context.
    template <class... Args>
    static void WriteFormat(Severity severity, uint32_t priority, Object* context, LogFormat format,
                            const Args&... args) {
        auto build = [&] { return Format(format.text, args...); };
        Write(severity, MessageBuilder(build), priority, context, format.site);
    }

    /// Whether the main output accepts a message of this severity from the calling function. Use it to avoid
    /// preparing a message that isn't shown.
    static bool CanDisplayLog(Severity severity, LogSite site = LogSite::current()) {
        return CanDisplayLog(0, severity, site);
    }
    static bool CanDisplayLog(uint32_t priority, Severity severity, LogSite site = LogSite::current());

    /// False while Create() runs, otherwise true, even if there is no logger yet.
    static bool IsCreated();
    /// Creates the logger, unless it exists already. Then adds the outputs of all ILoggerOutputConfigLoader
    /// classes that were registered since the last call. Main thread only.
    static void Create();

    /// Adds or removes an output and its filters. Call AddConfig() and RemoveConfig() on the main thread
    /// only. Other threads may log at the same time.
    static void AddConfig(std::shared_ptr<FilteredLogger::ILoggerOutputConfig> config);
    static void RemoveConfig(const FilteredLogger::ILoggerOutputConfig& config);

    /// Whether messages are filtered by category. If false, the category rules of all outputs are ignored.
    static bool AutogenerateCategories();
    static void SetAutogenerateCategories(bool value);

    /// Deletes the logger; the next message creates a new one. For tests. No other thread may log in the
    /// meantime.
    static void Reset();

private:
    static FilteredLogger::Logger* Find();
    static void Write(Severity severity, std::string_view message, uint32_t priority, Object* context,
                      LogSite site);
    static void Write(Severity severity, MessageBuilder builder, uint32_t priority, Object* context,
                      LogSite site);
};

}  // namespace Veltrane
