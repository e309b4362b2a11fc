#pragma once

#include "platform/core/Task.h"
#include "platform/web/Web.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// One GET for a tracking link, 10 seconds at most. Ends with the service, as a cancelled task.
Task<WebAnswer> SendLink(std::string url, bool followRedirects);

}  // namespace Veltrane::CrossPromo
