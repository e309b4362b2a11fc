/*
 * Passes log messages from all threads to one replaceable output and then to the LogListeners.
 * Write() is the common path: it calls the output under the sink's mutex, so two threads can't be
 * in it at once, and raises the listeners only after releasing the mutex. LogCapture puts its own
 * output in place of the current one and restores that in its destructor.
 */
#include "platform/core/EngineLog.h"

#include <algorithm>
#include <cstdio>
#include <memory>
#include <mutex>

#include "platform/core/LogListeners.h"

namespace platform {
namespace {

void WriteToStandardError(const EngineLog::Entry& entry) {
    // Indexed by LogLevel, so the order must match the enum. The padding keeps the texts aligned.
    static constexpr const char* names[] = {"info   ", "warning", "error  "};
    std::fprintf(stderr, "[%s] %s\n", names[static_cast<int>(entry.level)], entry.text.c_str());
}

struct Sink {
    std::recursive_mutex mutex;  // recursive, because an output may write to the log
    EngineLog::Output output = WriteToStandardError;
};

/// Never destroyed, because destructors of other static objects may write to the log.
Sink& TheSink() {
    static auto& sink = *new Sink();
    return sink;
}

/// True while CaughtError() writes its message, so that Write() passes it to LogListeners as an exception.
thread_local bool tellsOfException = false;

}  // namespace

void EngineLog::Write(LogLevel level, std::string_view text, Object* context) {
    {
        auto& sink = TheSink();
        std::lock_guard hold(sink.mutex);
        sink.output({level, std::string(text), Ref<Object>(context)});
    }
    // Called outside the lock, so that a slow listener doesn't block other threads that write.
    LogListeners::Raise({level, std::string(text), tellsOfException});
}

void EngineLog::CaughtError(std::string_view words, Object* context) {
    std::string text(words);
    try {
        // Rethrows the exception being handled to find out its type. Without one, this would call
        // std::terminate().
        throw;
    } catch (const std::exception& error) {
        text += error.what();
    } catch (...) {
        text += "unknown error";
    }
    tellsOfException = true;
    Error(text, context);
    tellsOfException = false;
}

EngineLog::Output EngineLog::SetOutput(Output output) {
    auto& sink = TheSink();
    std::lock_guard hold(sink.mutex);
    std::swap(sink.output, output);
    return output;
}

struct LogCapture::State {
    mutable std::mutex mutex;
    std::vector<EngineLog::Entry> entries;
};

LogCapture::LogCapture() : state(std::make_shared<State>()) {
    // The output shares the state instead of pointing to this object, so a copy of it stays valid
    // after the capture has ended.
    before = EngineLog::SetOutput([state = state](const EngineLog::Entry& entry) {
        std::lock_guard hold(state->mutex);
        state->entries.push_back(entry);
    });
}

// Nested captures must end in reverse order, because each one puts back the output that it found.
LogCapture::~LogCapture() { EngineLog::SetOutput(std::move(before)); }

std::vector<EngineLog::Entry> LogCapture::Entries() const {
    std::lock_guard hold(state->mutex);
    return state->entries;
}

std::vector<std::string> LogCapture::Texts(LogLevel level) const {
    std::vector<std::string> texts;
    for (auto& entry : Entries()) {
        if (entry.level == level) texts.push_back(entry.text);
    }
    return texts;
}

bool LogCapture::Has(LogLevel level, std::string_view text) const {
    auto texts = Texts(level);
    return std::find(texts.begin(), texts.end(), text) != texts.end();
}

size_t LogCapture::Count(LogLevel level) const { return Texts(level).size(); }

void LogCapture::Clear() {
    std::lock_guard hold(state->mutex);
    state->entries.clear();
}

}  // namespace platform
