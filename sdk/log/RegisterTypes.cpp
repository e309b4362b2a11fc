#include "sdk/log/RegisterTypes.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/log/LogEvents.h"
#include "sdk/log/LoggerOutputs.h"

namespace Veltrane {

void RegisterLogTypes(TypeRegistry& types) {
    using namespace FilteredLogger;
    types.InAssembly("Core");
    types.Add<Severity>("Veltrane.FilteredLogger.Severity");
    types.Add<CategoryConfig>("Veltrane.FilteredLogger.CategoryConfig");
    types.AddInterface<ILoggerOutput>("Veltrane.FilteredLogger.ILoggerOutput");
    types.Add<EngineConsoleOutput, ILoggerOutput>("Veltrane.FilteredLogger.Output.EngineConsoleOutput");
    types.Add<ConsoleOutput, ILoggerOutput>("Veltrane.FilteredLogger.Output.ConsoleOutput");
    types.Add<LogEvents>("Veltrane.FilteredLogger.LogEvents");
}

}  // namespace Veltrane
