#pragma once

#include <span>
#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization {

/// A text that people wrote, with values in place of {0}, {1}, …; "{{" and "}}" stand for braces. One that
/// names values that aren't there, or has stray braces, is logged and comes back as it is.
std::string ComposeText(std::string_view text, std::span<const std::string> values);

}  // namespace Veltrane::Localization
