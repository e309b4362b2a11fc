#pragma once

#include <array>
#include <string_view>
#include <utility>

namespace Veltrane::Assets {

/// The file extension for each content type. Downloads of other types get no extension.
constexpr std::array<std::pair<std::string_view, std::string_view>, 6> ContentTypes = {{
    {"video/mp4", ".mp4"},
    {"text/html", ".html"},
    {"image/png", ".png"},
    {"image/gif", ".gif"},
    {"image/jpg", ".jpg"},
    {"image/jpeg", ".jpg"},
}};

}  // namespace Veltrane::Assets
