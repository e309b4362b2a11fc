#include "app/ConnectGame.h"

#include "game/RegisterTypes.h"
#include "game/base/PlaySound.h"
#include "platform/app/App.h"
#include "platform/canvas/Button.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/ConnectSdk.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/data/IDataService.h"
#include "sdk/host/InputService.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/ui/IUIService.h"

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

void ConnectGame(platform::App& app) {
    Veltrane::ConnectSdk(app, VELTRANE_CONFIG_HASH);
    auto& types = platform::TypeRegistry::Instance();
    Game::RegisterGameTypes(types);
    types.Add<GameNeeds, Veltrane::ICoreService>("Game.GameNeeds");
    static platform::ScopedConnection clicks;
    clicks = platform::Button::AnyClicked.Add(&Game::PlayClick);
    app.AfterFirstScene.Add([&app] {
        if (Core::IsInitialized()) return;
        if (!Core::Config) return EndWithoutSdk(app);
        Core::InitializationFailed.Add([&app] { EndWithoutSdk(app); });
        // Nobody has begun a start, or it failed unheard. If this one fails, the game ends before any
        // component of the scene reaches for windows.
        if (!Core::IsInitializing()) Core::Initialize();
    });
}
