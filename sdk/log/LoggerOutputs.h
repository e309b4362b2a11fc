#pragma once

#include "sdk/log/Logger.h"

namespace Veltrane::FilteredLogger {

/// Writes to the engine log.
class EngineConsoleOutput : public ILoggerOutput {
public:
    void Log(std::string_view message, uint32_t priority, Severity severity, Object* context) override;
};

/// Writes lines to the standard output of the process.
class ConsoleOutput : public ILoggerOutput {
public:
    void Log(std::string_view message, uint32_t priority, Severity severity, Object* context) override;
};

/// Sends all messages to the engine log. Used until the program's configuration disables it.
class BuiltInOutputConfig : public ILoggerOutputConfig {
public:
    std::vector<CategoryConfig> Categories() const override { return {}; }
    Severity TypeFilter() const override { return EverySeverity; }
    const Type* OutputProviderType() const override;
    bool DisableBuiltInOutput() const override { return false; }
};

}  // namespace Veltrane::FilteredLogger
