#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Ref.h"

namespace platform {

enum class LogLevel { Info, Warning, Error };

/// The log of the platform layer. It works at any time, even before the SDK's logger is set up and after it
/// has ended. Any thread may write; the output gets one message at a time.
class EngineLog {
public:
    struct Entry {
        LogLevel level;
        std::string text;
        Ref<Object> context;  ///< the object that the message is about; may be null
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
    /// Call in a catch block. Logs an error that consists of `words` and the text of the caught exception.
    static void CaughtError(std::string_view words, Object* context = nullptr);

    /// Sets the function that gets all messages and returns the previous one. By default, messages go to
    /// standard error.
    static Output SetOutput(Output output);
};

/// Runs the call. If it throws, logs `words` and the exception's text instead of passing the exception on.
template <class Call>
void RunLogged(Call&& call, std::string_view words) {
    try {
        call();
    } catch (...) {
        EngineLog::CaughtError(words);
    }
}

/// For tests: collects all messages while this object exists. They aren't written to the previous output.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::vector<EngineLog::Entry> Entries() const;
    std::vector<std::string> Texts(LogLevel level) const;
    bool Has(LogLevel level, std::string_view text) const;  ///< whether a message has exactly this text
    size_t Count(LogLevel level) const;
    void Clear();

private:
    struct State;
    std::shared_ptr<State> state;
    EngineLog::Output before;
};

}  // namespace platform
