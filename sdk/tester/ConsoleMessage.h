#pragma once

#include <memory>
#include <string>

#include "sdk/tester/Buffer.h"
#include "sdk/tester/LimitedList.h"

namespace Veltrane::TesterGUI {

enum class LogType { Error, Assert, Warning, Log, Exception };

/// A message in the console.
struct ConsoleMessage {
    std::string message;
    LogType type = LogType::Log;
    int sequenceNumber = 0;  ///< number of the message, starting with 1
};

using MessageList = LimitedList<ConsoleMessage>;
using MessageBuffer = Buffer<ConsoleMessage>;  ///< a buffer that keeps only a fixed number of messages

}  // namespace Veltrane::TesterGUI
