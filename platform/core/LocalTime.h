#pragma once

#include "platform/core/Clock.h"

namespace platform {

// A day's own offset counts, not today's: summer time begins and ends. Without a clock, local time is UTC.
DateTime ToLocalTime(DateTime utc);
DateTime ToUtc(DateTime local);  ///< the earlier one when it comes twice, at the end of summer time

}  // namespace platform
