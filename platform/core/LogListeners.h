#pragma once

#include "platform/core/EngineLog.h"
#include "platform/core/Signal.h"

namespace platform {

struct LogMessage {
    LogLevel level;
    std::string text;
    bool isException = false;  ///< tells of one that was caught
    std::string trace = {};    ///< where that was thrown, a line per call
};

/// Those who read along what is written to the engine's log on the main thread, wherever the log goes. What
/// they write while they are told reaches the log alone.
class LogListeners {
public:
    static Connection Add(Action<const LogMessage&> listener);

private:
    friend class EngineLog;
    static void Tell(LogMessage message);
};

}  // namespace platform
