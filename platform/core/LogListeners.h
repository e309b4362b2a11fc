#pragma once

#include "platform/core/EngineLog.h"
#include "platform/core/Signal.h"

namespace platform {

struct LogMessage {
    LogLevel level;
    std::string text;
    bool isException = false;  ///< the message reports a caught exception
    std::string trace = {};    ///< if isException: the call stack of the throw, one call per line
};

/// Functions that are called with each message that the main thread writes to EngineLog. Messages from other
/// threads, and those that a listener itself writes, go only to the log's output.
class LogListeners {
public:
    static Connection Add(Action<const LogMessage&> listener);

private:
    friend class EngineLog;
    static void Raise(LogMessage message);
};

}  // namespace platform
