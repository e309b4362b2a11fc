/*
 * Forwards plain texts to Log and registers the forwarding methods with an EventMethodAttribute.
 */
#include "sdk/log/LogEvents.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/log/EventMethodAttribute.h"
#include "sdk/log/Log.h"

namespace Veltrane::FilteredLogger {

// The default LogSite is taken here, not where the event is set up, so these messages have
// categories such as "Veltrane.FilteredLogger.LogEvents.Info".
void LogEvents::Info(std::string_view message) { Log::Info(message); }
void LogEvents::Warning(std::string_view message) { Log::Warning(message); }
void LogEvents::Error(std::string_view message) { Log::Error(message); }

void LogEvents::Describe(TypeBuilder<LogEvents>& type) {
    type.Method("Info", &LogEvents::Info, Events::EventMethodAttribute())
        .Method("Warning", &LogEvents::Warning, Events::EventMethodAttribute())
        .Method("Error", &LogEvents::Error, Events::EventMethodAttribute());
}

void RegisterLogEvents(TypeRegistry& types) { types.Add<LogEvents>("Veltrane.FilteredLogger.LogEvents"); }

}  // namespace Veltrane::FilteredLogger
