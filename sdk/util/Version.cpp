/*
 * Turns dotted text into the numbers of a Version and back. Numbers that the text leaves out stay
 * Absent, and ToString stops at the first of them.
 */
#include "sdk/util/Version.h"

#include <limits>

#include "platform/core/Text.h"

namespace Veltrane {

std::optional<Version> Version::Parse(std::string_view text) {
    Version version;
    size_t count = 0;
    while (true) {
        auto dot = text.find('.');
        auto number = ParseInteger(Trim(text.substr(0, dot)));
        if (!number || *number < 0 || *number > std::numeric_limits<int32_t>::max()) return std::nullopt;
        // Refuses a fifth number before it would be written past the end of the array.
        if (count == version.parts.size()) return std::nullopt;
        version.parts[count++] = static_cast<int32_t>(*number);
        if (dot == std::string_view::npos) break;
        text.remove_prefix(dot + 1);
    }
    if (count < 2) return std::nullopt;
    return version;
}

std::string Version::ToString() const {
    std::string text;
    for (auto part : parts) {
        if (part == Absent) break;
        if (!text.empty()) text += '.';
        text += std::to_string(part);
    }
    return text;
}

}  // namespace Veltrane
