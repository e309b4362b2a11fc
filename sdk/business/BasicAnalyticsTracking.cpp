/*
 * Turns advertisement and conversion events into vendor calls and notes most of them in an event
 * history for display. Services are looked up again on each call, so a vendor that isn't there is
 * skipped. Displays, failures and fills go to Firebase. Clicks go to Facebook and the attribution
 * vendor, depending on switches that SetConfiguration() fills from local settings and then from
 * remote values. Conversion data ends up as Firebase user properties, and the source of the
 * installation is also put into storage under a key of AdImpressionTracking.
 */
#include "sdk/business/BasicAnalyticsTracking.h"

#include <cmath>

#include "platform/android/Android.h"
#include "platform/device/Screen.h"
#include "platform/storage/Storage.h"
#include "sdk/business/AdImpressionTracking.h"
#include "sdk/business/RemoteTexts.h"
#include "sdk/core/Core.h"
#include "sdk/json/JsonSerializer.h"
#include "sdk/log/Log.h"

namespace Veltrane::BusinessLogic {

using Attribution::IAttributionService;
using Configuration::BusinessLogicConfigNode;
using Facebook::IFacebookService;
using Firebase::IFirebaseService;

namespace {

/// True if the screen's diagonal is at least 7 inches. False if it can't be measured.
bool IsTablet() {
    constexpr double InchesOfTablet = 7;
    // Calls into Java can throw, for example if a method or field isn't found. The constructor of
    // the tracker must not fail because of that.
    try {
        auto& android = Android::Current();
        auto metrics = android.New("android.util.DisplayMetrics");
        // getMetrics() returns nothing but fills the object passed to it, so the densities may be
        // read from it only after this call.
        android.CurrentActivity()
            ->Get<JavaRef>("getWindowManager")
            ->Get<JavaRef>("getDefaultDisplay")
            ->Call("getMetrics", {metrics});
        auto& screen = Screen::Current();
        // Pixels divided by pixels per inch give inches, separately for each axis because the
        // densities can differ. A screen of 1080 x 1920 pixels at 400 per inch measures 2.7 x 4.8
        // inches, a diagonal of about 5.5, so it isn't a tablet.
        double height = static_cast<float>(screen.Height()) / metrics->GetField<float>("ydpi");
        double width = static_cast<float>(screen.Width()) / metrics->GetField<float>("xdpi");
        return std::sqrt(height * height + width * width) >= InchesOfTablet;
    } catch (const std::exception&) {
        return false;
    }
}

void SetUserProperty(const char* name, const std::string& value) {
    if (auto analytics = Core::GetService<IFirebaseService>()) analytics->SetUserPropertyString(name, value);
}

}  // namespace

// The history must be owned by a shared_ptr, because AddToHistory() calls weak_from_this() to
// redraw later on the main thread. The click switches start with the local settings and stay so
// until SetConfiguration() is called with remote values.
BasicAnalyticsTracking::BasicAnalyticsTracking(const BusinessLogicConfigNode& configNode)
    : eventHistory(std::make_shared<EventHistory>("BasicAnalyticsTracking")) {
    auto analytics = Core::GetService<IFirebaseService>();
    if (analytics && !IsTablet()) {
        analytics->LogEventOnce("no_tablet");
        eventHistory->AddToHistory("firebase: no_tablet");
    }
    SetConfiguration(configNode, nullptr);
}

void BasicAnalyticsTracking::SetConfiguration(const BusinessLogicConfigNode& configNode,
                                              const Firebase::RemoteValues* remoteConfig) {
    // Starts from the local settings on each call, so a remote value from an earlier call doesn't
    // survive when it is absent from the new ones.
    mediationClicks = {configNode.facebookMediationClickedEvents, configNode.mmpMediationClickedEvents};
    crossPromotionClicks = {configNode.facebookCrossPromotionClickedEvents,
                            configNode.mmpCrossPromotionClickedEvents};
    if (!remoteConfig || !configNode.importFirebaseConfig) return;
    // A key that is missing from the remote values leaves the local setting as it is. If the local
    // Facebook switch is on and MEDIATION_CLICK_FB is absent, the switch stays on.
    auto read = [remoteConfig](const char* key, bool& isOn) {
        if (auto text = remoteConfig->Find(key)) isOn = IsTrue(text);
    };
    read("MEDIATION_CLICK_FB", mediationClicks.facebook);
    read("MEDIATION_CLICK_MMP", mediationClicks.mmp);
    read("CP_CLICK_FB", crossPromotionClicks.facebook);
    read("CP_CLICK_MMP", crossPromotionClicks.mmp);
}

void BasicAnalyticsTracking::TrackAdDisplay(const std::string& adType, const std::string& placement) {
    auto analytics = Core::GetService<IFirebaseService>();
    if (!analytics) return;
    analytics->LogEvent("ad", {{"ad_type", adType}, {"ad_location", placement}});
    // A rewarded advertisement sends two events, "ad" and "ad_video", but gets a single entry in
    // the history. The comparison relies on the exact text that BusinessLogicService passes for
    // rewarded advertisements.
    if (adType == "rewarded") analytics->LogEvent("ad_video", {{"ad_location", placement}});
    eventHistory->AddToHistory("ad: " + adType + " - " + placement);
}

void BasicAnalyticsTracking::TrackAdFail(const std::string& adType, const std::string& placement) {
    auto analytics = Core::GetService<IFirebaseService>();
    if (!analytics) return;
    analytics->LogEvent("ad_fail", {{"ad_type", adType}, {"ad_location", placement}});
    eventHistory->AddToHistory("ad_fail: " + adType + " - " + placement);
}

void BasicAnalyticsTracking::TrackAdFill(const std::string& adType) {
    auto analytics = Core::GetService<IFirebaseService>();
    // A missing Firebase service is noted in the history here, while displays and failures are
    // then dropped without an entry.
    if (!analytics) return eventHistory->AddToHistory("No firebase service.");
    analytics->LogEvent("ad_fill", {{"ad_type", adType}});
    eventHistory->AddToHistory("ad_fill: " + adType);
}

void BasicAnalyticsTracking::TrackAdClick(bool isCrossPromotion) {
    // The two kinds of click have separate switches and event names. A vendor gets the event only
    // if its switch is on and its service exists, and one vendor doesn't depend on the other. With
    // both on, a cross-promotion click adds "facebook: cp_click" and "mmp: cp_click" to the
    // history.
    auto& listeners = isCrossPromotion ? crossPromotionClicks : mediationClicks;
    std::string name = isCrossPromotion ? "cp_click" : "mediation_click";
    auto network = Core::GetService<IFacebookService>();
    if (listeners.facebook && network) {
        network->LogEvent(name);
        eventHistory->AddToHistory("facebook: " + name);
    }
    auto attribution = Core::GetService<IAttributionService>();
    if (listeners.mmp && attribution) {
        attribution->SendEvent(name);
        eventHistory->AddToHistory("mmp: " + name);
    }
}

void BasicAnalyticsTracking::ConversionDataReceived(const IAttributionService::Data* conversionData) {
    if (!conversionData) return;
    // Treats a missing key and a null value alike, and converts other values to text whatever
    // their type is.
    auto find = [conversionData](const char* key) -> std::optional<std::string> {
        auto value = conversionData->Find(key);
        if (!value || value->IsNull()) return std::nullopt;
        return Serialization::JsonSerializer::ObjectValueToString(*value->Type(), value->Data());
    };
    // A failed conversion ends the processing with a warning. Properties that were set before it
    // stay set.
    try {
        if (auto status = find("af_status")) {
            // The media source counts only for the status "Non-organic". With any other status, or
            // without a source, the network becomes "organic". If "af_status" itself is missing,
            // neither the property nor the stored source changes.
            auto source = *status == "Non-organic" ? find("media_source") : std::nullopt;
            SetUserProperty("ad_network", source.value_or("organic"));
            Storage::Current().SetString(AdImpressionTracking::AdSourceKey, source.value_or("organic"));
        }
        if (auto campaign = find("campaign")) SetUserProperty("campaign", *campaign);
        if (auto creative = find("af_ad")) SetUserProperty("creative", *creative);
    } catch (const std::exception& error) {
        Log::WarningFormat("AppsFlyerProvider :: onConversionDataSuccess :: {0}", error.what());
    }
}

void BasicAnalyticsTracking::ConversionDataFail(const std::string& error) {
    Log::WarningFormat("{0} :: {1} :: Fail to received conversion data with error => {2}",
                       "BasicAnalyticsTracking", "ConversionDataFail", error);
    // Differs from "organic", so that failed attribution can be told apart from players who came
    // by themselves. The stored source isn't touched, and data received later replaces this
    // property.
    SetUserProperty("ad_network", "unknown");
}

}  // namespace Veltrane::BusinessLogic
