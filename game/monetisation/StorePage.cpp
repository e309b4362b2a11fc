#include "game/monetisation/StorePage.h"

#include "platform/device/Device.h"

namespace Game {

void OpenStorePage(const std::string& packageId, std::string pattern) {
    constexpr std::string_view Placeholder = "%@";
    if (packageId.empty()) return;
    if (pattern.empty()) pattern = "https://play.google.com/store/apps/details?id=%@";
    for (size_t at = 0; (at = pattern.find(Placeholder, at)) != pattern.npos; at += packageId.size())
        pattern.replace(at, Placeholder.size(), packageId);
    Device::Current().OpenWebAddress(pattern);
}

}  // namespace Game
