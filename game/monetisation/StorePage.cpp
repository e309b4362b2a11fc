/*
 * Puts a package id into an address pattern, falling back to Google Play, and has the device open
 * the result.
 */
#include "game/monetisation/StorePage.h"

#include "game/base/LocalizeString.h"
#include "platform/device/Device.h"

namespace Game {

void OpenStorePage(const std::string& packageId, std::string pattern) {
    if (packageId.empty()) return;
    if (pattern.empty()) pattern = "https://play.google.com/store/apps/details?id=%@";
    Device::Current().OpenWebAddress(Replaced(pattern, "%@", packageId));
}

}  // namespace Game
