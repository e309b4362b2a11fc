/*
 * Decides whether a message passes the text filters, by a plain substring search.
 */
#include "sdk/tester/ConsoleMessageFilter.h"

#include <algorithm>

#include "platform/core/Text.h"

namespace Veltrane::TesterGUI {

void ConsoleMessageFilter::SetFilters(std::vector<std::string> strings, bool isInverted) {
    filterStrings = std::move(strings);
    invert = isInverted;
}

bool ConsoleMessageFilter::ShouldDisplayMessage(const ConsoleMessage& message) const {
    auto lower = ignoreCase ? platform::ToLower(message.message) : std::string();
    auto& text = ignoreCase ? lower : message.message;
    auto isIn = [&](auto& filter) { return !filter.empty() && text.find(filter) != text.npos; };
    // Without any usable text nothing matches, so the result equals `invert`: no message passes
    // normally, and every message passes if inverted.
    return std::ranges::any_of(filterStrings, isIn) != invert;
}

}  // namespace Veltrane::TesterGUI
