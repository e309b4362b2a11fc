#include "sdk/web/UrlEncodedPayload.h"

#include "platform/core/Text.h"

namespace Veltrane::Web {

std::string EscapeDataString(std::string_view text) {
    constexpr std::string_view marks = "-._~";
    std::string escaped;
    for (char letter : text) {
        auto isPlain = (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
                       (letter >= 'a' && letter <= 'z') || marks.find(letter) != std::string_view::npos;
        if (isPlain) {
            escaped += letter;
        } else {
            escaped += Format("%{0:X2}", static_cast<unsigned char>(letter));
        }
    }
    return escaped;
}

UrlEncodedPayload UrlEncodedPayload::CreateFromDictionary(
    const OrderedMap<std::string, std::string>& parameters) {
    UrlEncodedPayload made;
    for (auto [key, value] : parameters) {
        made.payload += made.payload.empty() ? "?" : "&";
        made.payload += key + "=" + EscapeDataString(value);
    }
    return made;
}

}  // namespace Veltrane::Web
