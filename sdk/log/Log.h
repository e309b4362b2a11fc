#pragma once

// Every module logs here:
//
//     Log::Info("Activity Enter");
//     Log::WarningFormat("Key '{0}' not found in localization data for '{1}'", key, language);
//     Log::Info([&] { return Describe(tree); });   // built only when somebody wants to read it
//
// The compiler notes where a message comes from; its namespace, class and method are its categories.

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

/// A message has one of them; a filter is a mask over them.
enum class Severity : int32_t { None = 0, Info = 1, Warning = 2, Error = 4, All = 7 };
void DescribeType(platform::TypeBuilder<Severity>& type);

using LogSite = std::source_location;

/// A format with the place that logs it.
struct LogFormat {
    template <class Text>
        requires std::is_convertible_v<const Text&, std::string_view>
    LogFormat(const Text& text, LogSite site = LogSite::current()) : text(text), site(site) {}
    std::string_view text;
    LogSite site;
};

/// Makes a message's text for each output that takes it. Only refers to the function: for the length of a
/// call.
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

/// The one logger of the process, made on first use. Any thread may log. Where no logger can be had (no
/// application object yet, or the logger is just being made) messages go to the engine log, unfiltered.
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
    /// For a format with a priority or a context.
    template <class... Args>
    static void WriteFormat(Severity severity, uint32_t priority, Object* context, LogFormat format,
                            const Args&... args) {
        auto build = [&] { return Format(format.text, args...); };
        Write(severity, MessageBuilder(build), priority, context, format.site);
    }

    /// Whether a message from the caller would be shown: to skip preparing one.
    static bool CanDisplayLog(Severity severity, LogSite site = LogSite::current()) {
        return CanDisplayLog(0, severity, site);
    }
    static bool CanDisplayLog(uint32_t priority, Severity severity, LogSite site = LogSite::current());

    static bool IsCreated();  ///< false only while the logger is being made
    static void Create();     ///< before its first message; once is enough

    /// How the logger learns its settings: the configuration, which tells them, lies above and logs itself.
    /// What the function returns lives as long as the logger.
    using Configure = std::shared_ptr<void> (*)(FilteredLogger::Logger&);
    static void ConfigureWith(Configure function);

    /// Outputs come and go on the main thread, while others log.
    static void AddConfig(std::shared_ptr<FilteredLogger::ILoggerOutputConfig> config);
    static void RemoveConfig(const FilteredLogger::ILoggerOutputConfig& config);

    /// Whether messages have categories, which the outputs' rules need.
    static bool AutogenerateCategories();
    static void SetAutogenerateCategories(bool value);

    /// Ends the logger; the next message makes a new one. For tests, while nobody else logs.
    static void Reset();

private:
    static FilteredLogger::Logger* Find();
    static void Write(Severity severity, std::string_view message, uint32_t priority, Object* context,
                      LogSite site);
    static void Write(Severity severity, MessageBuilder builder, uint32_t priority, Object* context,
                      LogSite site);
};

}  // namespace Veltrane
