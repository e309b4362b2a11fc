#pragma once

#include "platform/core/Task.h"
#include "platform/web/Web.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// Requests a tracking link once, for at most 10 seconds. The task is cancelled when CrossPromoService stops.
Task<WebAnswer> SendLink(std::string url, bool followRedirects);

}  // namespace Veltrane::CrossPromo
