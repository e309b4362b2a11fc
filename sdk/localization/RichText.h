#pragma once

#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization {

/// Texts with tags in them: <b>, </b>, <size=20>, <color="#ff0000">.
class RichText {
public:
    /// How many bytes the tag takes that begins here; 0 when none does.
    static size_t TagAt(std::string_view text, size_t at);
    static std::string WithoutTags(std::string_view text);
    /// Brings the letters into the order in which they are drawn, and the tags around the same letters.
    static std::string LogicalToVisual(std::string_view text);
};

}  // namespace Veltrane::Localization
