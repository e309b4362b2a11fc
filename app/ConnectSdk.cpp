#include "app/ConnectSdk.h"

#include "game/RegisterTypes.h"
#include "game/base/PlaySound.h"
#include "platform/android/Android.h"
#include "platform/app/App.h"
#include "platform/canvas/Button.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/ads/RegisterTypes.h"
#include "sdk/assets/RegisterTypes.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/audio/RegisterTypes.h"
#include "sdk/business/RegisterTypes.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/controls/RegisterTypes.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/crosspromo/RegisterTypes.h"
#include "sdk/data/IDataService.h"
#include "sdk/data/RegisterTypes.h"
#include "sdk/dialogs/RegisterTypes.h"
#include "sdk/effects/RegisterTypes.h"
#include "sdk/events/RegisterTypes.h"
#include "sdk/host/InputService.h"
#include "sdk/host/RegisterTypes.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/localization/RegisterTypes.h"
#include "sdk/services/RegisterTypes.h"
#include "sdk/tester/RegisterTypes.h"
#include "sdk/ui/IUIService.h"
#include "sdk/ui/RegisterTypes.h"
#include "sdk/util/ThreadUtility.h"

namespace {

/// Where the configuration names a class that doesn't exist, the SDK starts without that service. The game
/// would be an empty street then: needing them makes it a failed start, repeated without the patch.
struct GameNeeds : Veltrane::CoreService {
    static void Describe(platform::TypeBuilder<GameNeeds>& type) {
        type.With(Veltrane::RequiredServicesAttribute::Of<
                  Veltrane::UI::IUIService, Veltrane::Input::IInputService, Veltrane::Audio::IAudioService,
                  Veltrane::Localization::ILocalizationService, Veltrane::Data::IDataService>());
    }
    void Initialize() override {}
    void Deinitialize() override {}
};

/// Without the SDK there are no windows, and nothing that a player could do.
void EndWithoutSdk(platform::App& app) {
    platform::EngineLog::Error(
        "The game can't start, for the reasons above. If it did before, start it once more: what it was last "
        "told over the network is set aside then. Otherwise install it again.");
    app.Quit(1);
}

}  // namespace

void ConnectSdk(platform::App& app) {
    auto& types = platform::TypeRegistry::Instance();
    Veltrane::RegisterCoreTypes(types);
    auto hasVendors = platform::Android::Exists();
    if (hasVendors) Veltrane::RegisterServicesTypes(types);
    Veltrane::Advertisements::RegisterAdsTypes(types);
    if (hasVendors) Veltrane::BusinessLogic::RegisterBusinessTypes(types);
    Veltrane::Events::RegisterEventTypes(types);
    Veltrane::Assets::RegisterAssetsTypes(types);
    if (hasVendors) Veltrane::CrossPromo::RegisterCrossPromoTypes(types);
    Veltrane::Data::RegisterDataTypes(types);
    Veltrane::Localization::RegisterLocalizationTypes(types);
    Veltrane::Effects::RegisterEffectTypes(types);
    Veltrane::Effects::ServeEffectData(platform::Resources::Current(), platform::World::Current());
    Veltrane::Audio::RegisterAudioTypes(types);
    Veltrane::UI::RegisterUITypes(types);
    Veltrane::UI::RegisterControlTypes(types);
    Veltrane::UI::RegisterDialogTypes(types);
    Veltrane::TesterGUI::RegisterTesterTypes(types);
    Game::RegisterGameTypes(types);
    types.Add<GameNeeds, Veltrane::ICoreService>("Game.GameNeeds");
    Veltrane::ConfigTools::ConfigHash = VELTRANE_CONFIG_HASH;
    static platform::ScopedConnection clicks;
    clicks = platform::Button::AnyClicked.Add(&Game::PlayClick);
    app.AfterFirstScene.Add([&app] {
        Veltrane::Utility::ThreadUtility::SetMainThreadId();
        if (Core::IsInitialized()) return;  // asking is the first use, when nobody was earlier
        if (!Core::Config) return EndWithoutSdk(app);
        Core::InitializationFailed.Add([&app] { EndWithoutSdk(app); });
        // Nobody has begun a start, or it failed unheard. If this one fails, the game ends before any
        // component of the scene reaches for windows.
        if (!Core::IsInitializing()) Core::Initialize();
    });
}
