/*
 * Passes the logger's registration functions, each defined beside the types that it registers, to
 * AddTypes() as one list.
 */
#include "sdk/log/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::FilteredLogger {

TypeSource RegisterLogger, RegisterLoggerOutputs, RegisterLogEvents;

}  // namespace Veltrane::FilteredLogger

void Veltrane::RegisterLogTypes(TypeRegistry& types) {
    using namespace FilteredLogger;
    AddTypes(types, "Core", {RegisterLogger, RegisterLoggerOutputs, RegisterLogEvents});
}
