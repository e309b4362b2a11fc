/*
 * Fills four sections of the overlay with copyable keys, versions and user ids, and with buttons
 * that call the vendors' libraries. The displayed values are read once, when FillContent() runs,
 * while the Firebase buttons look up their service on each click. Results of the calls go to the
 * engine log, and the Firebase buttons also add lines to the panel. RegisterVendorFoldouts()
 * registers the sections as ITesterGUIFoldout.
 */
#include "sdk/tester/ads/VendorFoldouts.h"

#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/input/Input.h"
#include "platform/vendors/MediationKit.h"
#include "sdk/ads/legacy/RAZIR.h"
#include "sdk/ads/mediation/MediationAdapterVersionInfo.h"
#include "sdk/ads/mediation/MediationConfigNode.h"
#include "sdk/ads/mediation/MediationUtils.h"
#include "sdk/ads/mediation/UserJourneyService.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"
#include "sdk/services/IAttributionService.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"
#include "sdk/services/IFirebaseService.h"

namespace Veltrane::TesterGUI {

using Rows = ElementFactoryExtensions;
using namespace Advertisements::Mediation;

std::string MediationFoldout::Name() const { return MediationUtils::MediationName; }

void MediationFoldout::FillContent(IElementFactory& factory) {
    // Without a config, a default node takes its place, so that the rows below can still be built.
    auto node = Core::Config ? Core::Config->GetConfigNode<MediationConfigNode>()
                             : std::make_shared<MediationConfigNode>();
    Rows::AddCopiableValue(factory, "App Key", node->appKey);
    Rows::AddCopiableValue(factory, "AdMob ID", node->adMobAppId);
    Rows::AddCopiableValue(factory, "Service ID", node->serviceId);
    auto tag = "[" + Name() + "] ";
    Rows::AddButton(factory, "Test Suite", [tag] {
        // The suite is launched from the callback, so it opens only after the mediation has
        // reported back, which may be later than the click. The button for the validation below
        // does not wait like this.
        MediationUtils::EnsureMediationIsInitialized([tag] {
            EngineLog::Info(tag + "Launching the test suite");
            MediationKit::Current().LaunchTestSuite();
        });
    });
    Rows::AddButton(factory, "Validate Integration", [tag] {
        EngineLog::Info(tag + "Validating the integration, see the native logs for its results");
        MediationKit::Current().ValidateIntegration();
    });

    auto adapters = MediationAdapterVersionInfo::AdapterList();
    // With no adapters there is nothing to list or copy, so the label replaces both the button and
    // the rows.
    if (adapters.empty()) {
        Rows::AddLabel(factory, "Adapter info not available.\nThis is normal when running in editor.");
        return;
    }
    // The text is built once and copied into the callback, since `adapters` is gone when the
    // button is clicked. An adapter "NetA" with version "1.2" adds the line "NetA: 1.2".
    std::string all = "Android adapters:\n";
    for (auto& adapter : adapters) all += adapter.name + ": " + adapter.version + "\n";
    Rows::AddButton(factory, "Copy adapter versions:", [all] {
        platform::Input::Current().SetClipboardText(all);
        EngineLog::Info("Copied adapter info");
    });
    // The row has an empty name, and its value joins name and version, so copying it gives for
    // example "NetA 1.2".
    for (auto& adapter : adapters) Rows::AddCopiableValue(factory, "", adapter.name + " " + adapter.version);
}

void UserJourneyFoldout::FillContent(IElementFactory& factory) {
    // The attribution service is asked only if the user journey service does not exist; an empty
    // id from the latter does not lead to the fallback. With neither service, the section stays
    // empty.
    if (auto journey = Core::GetService<Advertisements::IUserJourneyService>()) {
        Rows::AddCopiableValue(factory, "User Id (User Journey)", journey->UserId());
    } else if (auto attribution = Core::GetService<Attribution::IAttributionService>()) {
        Rows::AddCopiableValue(factory, "User Id (Attribution Service)", attribution->UniqueDeviceId());
    }
}

void RAZIRAdsTesterGUI::FillContent(IElementFactory& factory) {
    using Quillfen::VezorEvidar::RAZIR;
    constexpr auto Placement = "default";
    // The answer appears in the engine log only, not in the panel.
    auto tell = [](bool isReady) { EngineLog::Info(isReady ? "True" : "False"); };
    Rows::AddButton(factory, "Show Rewarded Video", [] { RAZIR::ShowRewarded(Placement); });
    Rows::AddButton(factory, "Show Interstitial", [] { RAZIR::ShowInterstitial(Placement); });
    Rows::AddButton(factory, "Show Banner", [] { RAZIR::ShowBanner(); });
    Rows::AddButton(factory, "Hide Banner", [] { RAZIR::HideBanner(); });
    Rows::AddLabel(factory, "IsReady");
    Rows::AddButton(factory, "Is Rewarded ready", [tell] { tell(RAZIR::IsRewardedReady(Placement, false)); });
    Rows::AddButton(factory, "Is Interstitial ready",
                    [tell] { tell(RAZIR::IsInterstitialReady(Placement)); });
}

namespace {

void SendTestEvent(IElementFactory& factory) {
    auto service = Core::GetService<Firebase::IFirebaseService>();
    // These lines are added before the check for null, so that the panel shows whether the service
    // exists even when no event can be sent. Each click adds them again.
    Rows::AddLabel(factory, Format("  var service = Core.GetService<IFirebaseService>(); return exists ? {0}",
                                   service != nullptr));
    Rows::AddLabel(factory, R"(valueDict =  { { "keyA", 1.0f }, { "keyB", "val2" }, { "keyC", 15 } };)");
    Rows::AddLabel(factory, R"(Core.GetService<IFirebaseService>().LogEvent("testEvent", valueDict)");
    if (!service) return;
    Firebase::IFirebaseService::Parameters parameters;
    // The explicit types match the text above: a float, a string and a 32-bit integer.
    parameters["keyA"] = Value(1.0f);
    parameters["keyB"] = Value(std::string("val2"));
    parameters["keyC"] = Value(int32_t(15));
    service->LogEvent("testEvent", parameters);
}

void FetchRemoteValues(IElementFactory& factory) {
    auto service = Core::GetService<Firebase::IFirebaseRemoteConfigService>();
    // In this case only the SDK's log gets a message, and the panel does not change.
    if (!service) return Log::Info("No FirebaseRemoteConfig");
    // Neither callback captures anything, so both can run after the overlay and its factory are
    // gone.
    service->FetchRemoteConfig(
        [](auto& values) {
            std::string text = "[FirebaseTester]: Config Received :\n";
            // A key "speed" with the value "3" becomes the line "Firebase: speed=3".
            for (auto [key, value] : values) text += "Firebase: " + key + "=" + value + "\n";
            EngineLog::Info(text);
        },
        [] { EngineLog::Info("[FirebaseTester]: Fetch failed"); });
    // Tells only that the request was made. Whether it succeeded is written to the engine log by
    // the callbacks above.
    factory.LogResult("Core.GetService<IFirebaseRemoteConfigService>().FetchRemoteConfig(); called");
}

}  // namespace

void FirebaseFoldout::FillContent(IElementFactory& factory) {
    // Both buttons keep a reference to the factory, which must therefore exist as long as they can
    // be clicked.
    Rows::AddButton(factory, "Test Event", [&factory] { SendTestEvent(factory); });
    Rows::AddButton(factory, "Fetch Remote Config", [&factory] { FetchRemoteValues(factory); });
}

void RegisterVendorFoldouts(TypeRegistry& types) {
    types.Add<MediationFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.MediationFoldout");
    types.Add<UserJourneyFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.UserJourneyFoldout");
    types.Add<RAZIRAdsTesterGUI, ITesterGUIFoldout>("Veltrane.TesterGUI.RAZIRAdsTesterGUI");
    types.Add<FirebaseFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.FirebaseFoldout");
}

}  // namespace Veltrane::TesterGUI
