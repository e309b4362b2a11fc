#pragma once

#include <optional>
#include <string>

namespace platform {

/// Resolves a link, or the target of a redirect, relative to the page it came from: "/b" on
/// "https://a.example/x?y" is "https://a.example/b". Returns nothing if the result isn't a valid address.
std::optional<std::string> ResolveAddress(const std::string& page, const std::string& link);

}  // namespace platform
