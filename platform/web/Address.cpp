#include "platform/web/Address.h"

#include <curl/curl.h>
#include <memory>

namespace platform {

std::optional<std::string> ResolveAddress(const std::string& page, const std::string& link) {
    std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> address(curl_url(), &curl_url_cleanup);
    // Allow schemes other than http and https, because links to app stores can have them.
    constexpr unsigned Lenient = CURLU_NON_SUPPORT_SCHEME | CURLU_URLENCODE;
    if (!address || link.empty() || curl_url_set(address.get(), CURLUPART_URL, page.c_str(), Lenient) ||
        curl_url_set(address.get(), CURLUPART_URL, link.c_str(), Lenient)) {
        return std::nullopt;
    }
    char* text = nullptr;
    if (curl_url_get(address.get(), CURLUPART_URL, &text, 0)) return std::nullopt;
    std::string resolved = text;
    curl_free(text);
    return resolved;
}

}  // namespace platform
