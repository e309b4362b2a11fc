#include "app/ConnectGame.h"

#include "game/RegisterTypes.h"
#include "game/base/PlaySound.h"
#include "game/shell/windows/SettingsWindow.h"
#include "platform/app/App.h"
#include "platform/canvas/Button.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"
#include "sdk/ConnectSdk.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/data/IDataService.h"
#include "sdk/host/InputService.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/ui/IUIService.h"

namespace {

/// Lists the services that the game can't do without. Usually, the SDK starts without a service if the
/// configuration names a class for it that doesn't exist. With this list, such a start fails, and is
/// repeated without the downloaded patch of the configuration.
struct GameNeeds : Veltrane::CoreService {
    static void Describe(platform::TypeBuilder<GameNeeds>& type) {
        type.With(Veltrane::RequiredServicesAttribute::Of<
                  Veltrane::UI::IUIService, Veltrane::Input::IInputService, Veltrane::Audio::IAudioService,
                  Veltrane::Localization::ILocalizationService, Veltrane::Data::IDataService>());
    }
    void Initialize() override {}
    void Deinitialize() override {}
};

/// Ends the program: without the SDK there are no windows, and the player can't do anything.
void EndWithoutSdk(platform::App& app) {
    platform::EngineLog::Error(
        "The game can't start, for the reasons above. Start it once more: it then ignores the configuration "
        "that it got last from the network. If that doesn't help, install it again.");
    app.Quit(1);
}

}  // namespace

platform::TypeSource RegisterFirstScene, RegisterOpening, RegisterPromotionKeys;

void ConnectGame(platform::App& app) {
    Veltrane::ConnectSdk(app, VELTRANE_CONFIG_HASH);
    auto& types = platform::TypeRegistry::Instance();
    Game::RegisterGameTypes(types);
    platform::AddTypes(types, "Veltrane", {RegisterFirstScene, RegisterOpening, RegisterPromotionKeys});
    types.Add<GameNeeds, Veltrane::ICoreService>("Game.GameNeeds");
    static platform::ScopedConnection clicks;
    clicks = platform::Button::AnyClicked.Add(&Game::PlayClick);
    platform::World::Current().SceneLoaded.Add(
        [](auto&, auto) { Game::SettingsWindow::ApplySoundSetting(); });
    app.AfterFirstScene.Add([&app] {
        if (Core::IsInitialized()) return;
        if (!Core::Config) return EndWithoutSdk(app);
        Core::InitializationFailed.Add([&app] { EndWithoutSdk(app); });
        // The SDK's first start may have failed before the handler above was added. Then start it again: if
        // this fails, too, the handler ends the program before the scene's components need any windows.
        if (!Core::IsInitializing()) Core::Initialize();
    });
}
