#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "platform/android/Android.h"
#include "platform/core/OrderedMap.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// Our plug-in that shows pages above the game and opens stores:
///
///     WebViewInterstitial  ShowInterstitial(adId, hostHtmlPath, contentsJson)
///     WebViewRewarded      ShowRewarded(adId, hostHtmlPath, contentsJson)
///     WebViewMoreGames     ShowMoreGames(adId, hostHtmlPath, contentsJson)
///     WebViewBanner        Initialize() ShowBanner(bannerId, hostHtmlPath, contentsJson) HideBanner()
///                          UnloadBanner()
///     each of these        SetAdEventListener(listener)
///     Store                Open(vendorBundleId, storeLink) OpenAppDirectly(bundleId)
///                          OpenDeeplinkWithIntent(vendorBundleId, link, overlayMode, callerPackageName)
///
/// The contents say which texts of the page become which. The listener hears of what happens to the page:
/// "shown" and "hidden" with "true" or "false", "click" and "impression" with what was meant, and of banners
/// "override" and "unloaded".
class WebViewPlugin {
public:
    static constexpr std::string_view Package = "com.quillfen.crosspromotion.";
    static constexpr const char* ListenerInterface = "com.quillfen.crosspromotion.WebViewAdEventListener";
    using Replacements = OrderedMap<std::string, std::string>;
    using EventHandler =
        std::function<void(const std::string& adId, const std::string& eventId, const std::string& data)>;

    /// Throws JavaError when the program ships without it.
    static void Call(std::string_view className, std::string_view method,
                     const JavaArguments& arguments = {});
    /// The handler is called on the main thread.
    static void SetAdEventListener(std::string_view className, EventHandler handler);
    /// "true" or "false" however written; none for anything else.
    static std::optional<bool> ReadBool(std::string_view data);

    static std::string MakeAdId();  ///< a GUID by chance
    /// "file://…", with what no address may hold escaped.
    static std::string FileAddress(std::string_view path);
};

}  // namespace Veltrane::CrossPromo
