#pragma once

#include <span>
#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Localization {

/// Replaces {0}, {1}, … in the text by the values, and "{{" and "}}" by single braces. If a value is missing
/// or the braces don't match, logs a warning and returns the text unchanged.
std::string ComposeText(std::string_view text, std::span<const std::string> values);

}  // namespace Veltrane::Localization
