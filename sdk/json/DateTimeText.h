#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/core/Clock.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

std::string ToText(DateTime time);  ///< for example 2024-05-01T17:30:00
/// Writes days, hours, minutes, seconds and their fraction, for example -1.02:03:04.0500000. Days and
/// fraction are left out if they are 0.
std::string ToText(TimeSpan length);

/// Parses a date with or without a time, in one of these forms. Returns nullopt for other texts. If the text
/// has a time zone, the result is converted to local time.
///
///     2024-05-01T17:30:00Z             ISO 8601
///     05/01/2024 5:30:00 PM            month/day/year, with 24 hours or with AM and PM
///     Wed, 01 May 2024 17:30:00 GMT    HTTP headers
std::optional<DateTime> ParseDateTime(std::string_view text);
/// Parses the form that ToText() writes. Seconds may be missing, and a colon may follow the days. A single
/// number means days. Returns nullopt for other texts.
std::optional<TimeSpan> ParseTimeSpan(std::string_view text);

}  // namespace Veltrane
