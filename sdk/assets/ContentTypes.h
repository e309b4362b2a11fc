#pragma once

#include <array>
#include <string_view>
#include <utility>

namespace Veltrane::Assets {

/// The extensions that files get by the content type with which they came. Any other type gives none.
constexpr std::array<std::pair<std::string_view, std::string_view>, 6> ContentTypes = {{
    {"video/mp4", ".mp4"},
    {"text/html", ".html"},
    {"image/png", ".png"},
    {"image/gif", ".gif"},
    {"image/jpg", ".jpg"},
    {"image/jpeg", ".jpg"},
}};

}  // namespace Veltrane::Assets
