#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "platform/android/Android.h"
#include "platform/core/OrderedMap.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// Our Android plug-in that shows HTML pages above the game and opens app stores. Its classes and methods
/// are:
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
/// `contentsJson` is an object of texts to replace in the page: each key is replaced by its value. The
/// listener gets these events: "shown" with "true" if the page could be shown, "hidden" with "true" if the
/// player gets a reward, and "click" and "impression" with data about the apps. For banners it also gets
/// "override", when another banner has replaced the banner, and "unloaded".
class WebViewPlugin {
public:
    static constexpr std::string_view Package = "com.quillfen.crosspromotion.";
    static constexpr const char* ListenerInterface = "com.quillfen.crosspromotion.WebViewAdEventListener";
    using Replacements = OrderedMap<std::string, std::string>;
    using EventHandler =
        std::function<void(const std::string& adId, const std::string& eventId, const std::string& data)>;

    /// Throws JavaError if the application doesn't contain the plug-in.
    static void Call(std::string_view className, std::string_view method,
                     const JavaArguments& arguments = {});
    /// The handler is called on the main thread.
    static void SetAdEventListener(std::string_view className, EventHandler handler);
    /// Reads "true" or "false" in any letter case. Returns std::nullopt for anything else.
    static std::optional<bool> ReadBool(std::string_view data);

    static std::string MakeAdId();  ///< a random GUID
    /// Makes an address "file://…" of a path. Escapes characters that aren't allowed in addresses.
    static std::string FileAddress(std::string_view path);
};

}  // namespace Veltrane::CrossPromo
