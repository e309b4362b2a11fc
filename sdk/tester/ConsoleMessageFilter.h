#pragma once

#include <string>
#include <vector>

#include "sdk/tester/ConsoleMessage.h"

namespace Veltrane::TesterGUI {

/// Lets messages through that hold one of its texts, or those that hold none.
class ConsoleMessageFilter {
public:
    void SetFilters(std::vector<std::string> strings, bool isInverted);
    bool ShouldDisplayMessage(const ConsoleMessage& message) const;

    const std::vector<std::string>& FilterStrings() const { return filterStrings; }
    bool ignoreCase = false;  ///< its texts are lower-case then

private:
    std::vector<std::string> filterStrings;
    bool invert = false;
};

}  // namespace Veltrane::TesterGUI
