#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Ref.h"

namespace platform {

enum class LogLevel { Info, Warning, Error };

/// The engine's own log: any thread may write, messages keep one order. It works before anything else does
/// and after everything else has ended, so it is the last resort of whoever cannot reach a better one.
class EngineLog {
public:
    struct Entry {
        LogLevel level;
        std::string text;
        Ref<Object> context;  ///< what the message is about, may be none
    };
    using Output = std::function<void(const Entry&)>;

    static void Info(std::string_view text, Object* context = nullptr) {
        Write(LogLevel::Info, text, context);
    }
    static void Warning(std::string_view text, Object* context = nullptr) {
        Write(LogLevel::Warning, text, context);
    }
    static void Error(std::string_view text, Object* context = nullptr) {
        Write(LogLevel::Error, text, context);
    }
    static void Write(LogLevel level, std::string_view text, Object* context = nullptr);
    /// In a catch block: logs what was caught as an error, behind the given words.
    static void CaughtError(std::string_view words, Object* context = nullptr);

    /// Replaces where messages go (standard error at first) and returns where they went.
    static Output SetOutput(Output output);
};

/// Runs the call. An exception that it lets out is logged and goes no further.
template <class Call>
void RunLogged(Call&& call, std::string_view words) {
    try {
        call();
    } catch (...) {
        EngineLog::CaughtError(words);
    }
}

/// Catches all messages while it lives: for tests.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::vector<EngineLog::Entry> Entries() const;
    std::vector<std::string> Texts(LogLevel level) const;
    bool Has(LogLevel level, std::string_view text) const;  ///< exactly this text
    size_t Count(LogLevel level) const;
    void Clear();

private:
    struct State;
    std::shared_ptr<State> state;
    EngineLog::Output before;
};

}  // namespace platform
