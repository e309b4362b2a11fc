/*
 * Builds store links for Android and passes them to the native "Store" plugin. The vendor's bundle
 * id selects the link format and also goes to the plugin with the link. Both ways of opening a
 * store stop with a warning on other platforms.
 */
#include "sdk/crosspromo/targets/AndroidStore.h"

#include "platform/core/Errors.h"
#include "platform/device/Device.h"
#include "sdk/crosspromo/pages/WebViewPlugin.h"
#include "sdk/log/Log.h"
#include "sdk/util/Platform.h"

namespace Veltrane::CrossPromo {
namespace {

bool HasStores() {
    if (Platform::Current() == Platform::Android) return true;
    Log::WarningFormat(
        "[CP] On Android platform native store would be opened. Not supported here. Platform: {0}",
        Platform::CurrentPlatformName());
    return false;
}

}  // namespace

std::string AndroidStore::GetStoreLink(const std::string& bundleId, const std::string& vendorBundleId,
                                       const std::string& utmSource) {
    // Starts with "&" to follow an existing query: for Google Play, the app "com.example.game"
    // with the source "menu" ends in "?id=com.example.game&utm_source=menu". An empty source adds
    // nothing.
    auto suffix = utmSource.empty() ? "" : "&utm_source=" + utmSource;
    if (vendorBundleId == AmazonStore)
        return "https://www.amazon.com/gp/mas/dl/android?p=" + bundleId + suffix;
    if (vendorBundleId == GooglePlay)
        return std::string("https://") + GooglePlayStore + "/apps/details?id=" + bundleId + suffix;
    if (vendorBundleId == SamsungStore) return "samsungapps://ProductDetail/" + bundleId + suffix;
    throw ArgumentError("Store no supported! Vendor bundle id: " + vendorBundleId + ".");
}

void AndroidStore::OpenStore(const IAdInfo& adInfo) {
    OpenStore(adInfo.BundleId(), adInfo.VendorBundleId(), adInfo.UtmSource());
}

void AndroidStore::OpenStore(const std::string& bundleId, const std::string& vendorBundleId,
                             const std::string& utmSource) {
    Log::InfoFormat("[CP] Opening using store details {0}", bundleId);
    // Built before the platform check, so an unknown vendor throws on other platforms too.
    auto link = GetStoreLink(bundleId, vendorBundleId, utmSource);
    if (HasStores()) WebViewPlugin::Call("Store", "Open", {vendorBundleId, link});
}

// A string literal as third argument prefers the conversion to bool and selects this overload;
// pass a std::string to reach the one with a source.
void AndroidStore::OpenStore(const std::string& vendorBundleId, const std::string& deeplink,
                             bool overlayMode) {
    Log::InfoFormat("[CP] Opening using deeplink {0}", deeplink);
    if (!HasStores()) return;
    WebViewPlugin::Call("Store", "OpenDeeplinkWithIntent",
                        {vendorBundleId, deeplink, overlayMode, Device::Current().program.packageId});
}

void AndroidStore::OpenAppDirectly(const std::string& bundleId) {
    WebViewPlugin::Call("Store", "OpenAppDirectly", {bundleId});
}

}  // namespace Veltrane::CrossPromo
