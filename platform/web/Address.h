#pragma once

#include <optional>
#include <string>

namespace platform {

/// Where a link on a page leads, or an answer that sends on: "/b" on "https://a.example/x?y" is
/// "https://a.example/b". None when that is no address.
std::optional<std::string> ResolveAddress(const std::string& page, const std::string& link);

}  // namespace platform
