#pragma once

#include <string>
#include <vector>

#include "sdk/tester/ConsoleMessage.h"

namespace Veltrane::TesterGUI {

/// Selects the messages that contain at least one of its texts or, if inverted, none of them.
class ConsoleMessageFilter {
public:
    void SetFilters(std::vector<std::string> strings, bool isInverted);
    bool ShouldDisplayMessage(const ConsoleMessage& message) const;

    const std::vector<std::string>& FilterStrings() const { return filterStrings; }
    bool ignoreCase = false;  ///< if set, pass lower-case texts to SetFilters()

private:
    std::vector<std::string> filterStrings;
    bool invert = false;
};

}  // namespace Veltrane::TesterGUI
