#pragma once

#include <string_view>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::FilteredLogger {

/// Lets events that scenes configure write to the log.
class LogEvents {
public:
    static void Info(std::string_view message);
    static void Warning(std::string_view message);
    static void Error(std::string_view message);

    static void Describe(TypeBuilder<LogEvents>& type);
};

}  // namespace Veltrane::FilteredLogger
