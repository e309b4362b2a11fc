#pragma once

// Every module logs here:
//
//     Log::Info("Activity Enter");
//     Log::WarningFormat("Key '{0}' not found in localization data for '{1}'", key, language);
//     Log::Info([&] { return Describe(tree); });   // built only when somebody wants to read it
//
// The compiler notes where a message comes from; its namespace, class and method are its categories.

#include <cstdint>
#include <functional>
#include <source_location>
#include <string>
#include <string_view>

#include "platform/core/Text.h"
#include "sdk/util/Namespaces.h"

namespace platform {
class Object;
}

namespace Veltrane {

namespace FilteredLogger {
class Logger;
class ILoggerOutputConfig;
}

enum class Severity : int32_t { None = 0, Info = 1, Warning = 2, Error = 4, All = 7 };

using LogSite = std::source_location;

/// A format with the place that logs it.
struct LogFormat {
    template <class Text>
        requires std::is_convertible_v<const Text&, std::string_view>
    LogFormat(const Text& text, LogSite site = LogSite::current()) : text(text), site(site) {}
    std::string_view text;
    LogSite site;
};

using MessageBuilder = std::function<std::string()>;

/// The one logger of the process, made on first use. Any thread may log.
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
    static void Info(const MessageBuilder& builder, uint32_t priority = 0, Object* context = nullptr,
                     LogSite site = LogSite::current()) {
        Write(Severity::Info, builder, priority, context, site);
    }
    static void Warning(const MessageBuilder& builder, uint32_t priority = 0, Object* context = nullptr,
                        LogSite site = LogSite::current()) {
        Write(Severity::Warning, builder, priority, context, site);
    }
    static void Error(const MessageBuilder& builder, uint32_t priority = 0, Object* context = nullptr,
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

    static bool IsCreated();  ///< false only while the logger is being made
    static bool CanDisplayLog(Severity severity) { return CanDisplayLog(0, severity); }
    static bool CanDisplayLog(uint32_t priority, Severity severity);

    template <class... Args>
    static void WriteFormat(Severity severity, uint32_t priority, Object* context, LogFormat format,
                            const Args&... args) {
        Write(severity, [&] { return Format(format.text, args...); }, priority, context, format.site);
    }

private:
    static void Write(Severity severity, std::string_view message, uint32_t priority, Object* context, LogSite site);
    static void Write(Severity severity, const MessageBuilder& builder, uint32_t priority, Object* context,
                      LogSite site);
};

}  // namespace Veltrane
