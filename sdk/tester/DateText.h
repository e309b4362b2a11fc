#pragma once

#include <ctime>
#include <string>

#include "platform/core/Clock.h"

namespace Veltrane::TesterGUI {

/// The device's local time. `form` is a format string for strftime().
inline std::string LocalTimeText(const char* form) {
    constexpr platform::Ticks UnixEpoch(621'355'968'000'000'000);
    auto since = platform::Clock::Current().Now().ticks - UnixEpoch;
    auto seconds = static_cast<std::time_t>(std::chrono::floor<std::chrono::seconds>(since).count());
    std::tm parts{};
    gmtime_r(&seconds, &parts);
    char text[64];
    return {text, std::strftime(text, sizeof text, form, &parts)};
}

}  // namespace Veltrane::TesterGUI
