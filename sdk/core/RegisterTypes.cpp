#include "sdk/core/RegisterTypes.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/LoggerOutputs.h"

namespace Veltrane {

void RegisterCoreTypes(TypeRegistry& types) {
    using namespace FilteredLogger;
    types.InAssembly("Core");
    types.AddInterface<ICoreServiceBase>("Veltrane.ICoreServiceBase");
    types.AddInterface<ICoreService, ICoreServiceBase>("Veltrane.ICoreService");
    types.AddInterface<IAsyncCoreService, ICoreService>("Veltrane.IAsyncCoreService");
    types.Add<CoreService, ICoreService>("Veltrane.CoreService");
    types.Add<AsyncCoreService, IAsyncCoreService>("Veltrane.AsyncCoreService");

    types.Add<Severity>("Veltrane.FilteredLogger.Severity");
    types.Add<CategoryConfig>("Veltrane.FilteredLogger.CategoryConfig");
    types.AddInterface<ILoggerOutput>("Veltrane.FilteredLogger.ILoggerOutput");
    types.Add<EngineConsoleOutput, ILoggerOutput>("Veltrane.FilteredLogger.Output.EngineConsoleOutput");
    types.Add<ConsoleOutput, ILoggerOutput>("Veltrane.FilteredLogger.Output.ConsoleOutput");
}

}  // namespace Veltrane
