/*
 * Fills the numbered placeholders of a text. A stray closing brace or a FormatError ends in a
 * logged warning and the raw text, so a faulty translation is still shown.
 */
#include "sdk/localization/CompositeText.h"

#include <vector>

#include "platform/core/Errors.h"
#include "platform/core/Text.h"
#include "sdk/log/Log.h"

namespace Veltrane::Localization {
namespace {

/// Whether a closing brace has no opening one. Format() doesn't report this error.
bool ClosesUnopened(std::string_view text) {
    for (size_t at = 0; at < text.size(); ++at) {
        if (text[at] != '{' && text[at] != '}') continue;
        auto isDouble = at + 1 < text.size() && text[at + 1] == text[at];
        if (isDouble) {
            ++at;
        } else if (text[at] == '}') {
            return true;
        } else {
            // Jumps to the brace that ends the placeholder, and the loop then steps past it. In
            // "{0}}" the scan thus skips the first closing brace and finds the second one
            // unopened.
            at = std::min(text.find('}', at), text.size());
        }
    }
    return false;
}

}  // namespace

std::string ComposeText(std::string_view text, std::span<const std::string> values) {
    try {
        if (!ClosesUnopened(text))
            return Format(text, std::vector<FormatArgument>(values.begin(), values.end()));
    } catch (const FormatError&) {
    }
    Log::WarningFormat("The text \"{0}\" doesn't fit its {1} parameters.", text, values.size());
    return std::string(text);
}

}  // namespace Veltrane::Localization
