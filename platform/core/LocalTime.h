#pragma once

#include "platform/core/Clock.h"

namespace platform {

// Conversion between UTC and local time. Summer time is taken into account if it is in force on the given
// date. If no Clock exists, local time is UTC.
DateTime ToLocalTime(DateTime utc);
DateTime ToUtc(DateTime local);  ///< the earlier moment if the hour occurs twice, at the end of summer time

}  // namespace platform
