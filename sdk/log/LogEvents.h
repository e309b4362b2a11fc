#pragma once

#include <string_view>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::FilteredLogger {

/// Methods that write to the log, for events that are set up in a scene.
class LogEvents {
public:
    static void Info(std::string_view message);
    static void Warning(std::string_view message);
    static void Error(std::string_view message);

    static void Describe(TypeBuilder<LogEvents>& type);
};

}  // namespace Veltrane::FilteredLogger
