#pragma once

#include "platform/core/Clock.h"

namespace platform {

// Conversion between UTC and local time, with or without summer time as on the given date. If no Clock
// exists, local time is UTC.
DateTime ToLocalTime(DateTime utc);
DateTime ToUtc(DateTime local);  ///< the earlier moment if the hour occurs twice, at the end of summer time

}  // namespace platform
