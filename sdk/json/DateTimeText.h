#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/core/Clock.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

std::string ToText(DateTime time);    ///< 2024-05-01T17:30:00
std::string ToText(TimeSpan length);  ///< -1.02:03:04.0500000; days and fraction only when there are any

/// ISO 8601, the invariant form (05/01/2024 17:30:00, with AM or PM) and the one of HTTP headers. A time with
/// a zone becomes local time.
std::optional<DateTime> ParseDateTime(std::string_view text);
/// What ToText() writes, also without seconds or with a colon behind the days; a number alone counts days.
std::optional<TimeSpan> ParseTimeSpan(std::string_view text);

}  // namespace Veltrane
