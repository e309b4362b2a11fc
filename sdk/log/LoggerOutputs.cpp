/*
 * Implements the outputs that write to the engine log and to standard output, and names the first
 * as the class of the built-in output. Both ignore the priority, which the logger has already
 * tested.
 */
#include "sdk/log/LoggerOutputs.h"

#include <iostream>

#include "platform/core/EngineLog.h"
#include "platform/core/TypeOf.h"
#include "platform/core/TypeRegistry.h"

namespace Veltrane::FilteredLogger {

void EngineConsoleOutput::Log(std::string_view message, uint32_t, Severity severity, Object* context) {
    switch (severity) {
        case Severity::Info:
            return EngineLog::Info(message, context);
        case Severity::Warning:
            return EngineLog::Warning(message, context);
        case Severity::Error:
            return EngineLog::Error(message, context);
        // None and combined values such as All match no case, so such a message is dropped.
        default:
            return;
    }
}

void ConsoleOutput::Log(std::string_view message, uint32_t, Severity severity, Object*) {
    // Only single severities pass, as in EngineConsoleOutput. The flush hands each line on before
    // Log() returns.
    if (severity != Severity::Info && severity != Severity::Warning && severity != Severity::Error) return;
    // Write the line in one piece, because other threads write, too.
    std::cout << std::string(message) + '\n' << std::flush;
}

const Type* BuiltInOutputConfig::OutputProviderType() const { return &TypeOf<EngineConsoleOutput>(); }

void RegisterLoggerOutputs(TypeRegistry& types) {
    types.Add<EngineConsoleOutput, ILoggerOutput>("Veltrane.FilteredLogger.Output.EngineConsoleOutput");
    types.Add<ConsoleOutput, ILoggerOutput>("Veltrane.FilteredLogger.Output.ConsoleOutput");
}

}  // namespace Veltrane::FilteredLogger
