#include "app/StartScene.h"

#include <algorithm>

#include "app/FirstScene.h"
#include "app/PromotionScene.h"
#include "game/world/controls/DesktopInput.h"
#include "platform/app/App.h"
#include "platform/core/Clock.h"
#include "platform/models/ModelView.h"
#include "platform/scene/SceneObject.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"
#include "sdk/dialogs/MessageDialogWindow.h"
#include "sdk/localization/ILocalizationService.h"
#include "sdk/ui/IUIService.h"
#include "sdk/ui/PredefinedWindows.h"
#include "sdk/ui/WaitForWindow.h"

using namespace platform;

void TurningCar::Describe(TypeBuilder<TurningCar>& type) {
    type.Field<&TurningCar::colors>().Field<&TurningCar::speed>().Method("ShowNextColor",
                                                                         &TurningCar::ShowNextColor);
}

void TurningCar::OnFrame() {
    auto turn = Quaternion::AngleAxis(speed * Clock::Current().Delta(), {0, 1, 0});
    Owner().SetLocalRotation(turn * Owner().LocalRotation());
}

void TurningCar::ShowNextColor() {
    if (colors.empty()) return;
    shown = (shown + 1) % colors.size();
    StopRoutine(fading);
    fading = StartRoutine(FadeTo(*this, colors[shown]));
}

Routine TurningCar::FadeTo(TurningCar& car, Color to) {
    constexpr float Duration = 0.35f;
    auto view = car.Find<ModelView>();
    auto from = view->colors["paint"];
    auto mix = [&](float a, float b, float share) { return a + (b - a) * share; };
    for (float time = 0; time < Duration;) {
        co_yield NextFrame();
        time += Clock::Current().Delta();
        auto share = std::min(time / Duration, 1.0f);
        view->SetColor("paint", {mix(from.red, to.red, share), mix(from.green, to.green, share),
                                 mix(from.blue, to.blue, share), 1});
    }
}

void Opening::Describe(TypeBuilder<Opening>& type) {
    type.Field<&Opening::windows>().Field<&Opening::music>();
}

Routine Opening::Open(Opening& opening) {
    auto loading = Core::UI ? Core::UI->GetWindow<Veltrane::UI::ILoadingWindow>() : nullptr;
    if (loading) loading->ShowWithoutTransition();
    co_yield Until([] { return Core::IsInitialized(); });
    if (Core::Audio && !opening.music.empty()) opening.playing = Core::Audio->FadeIn(opening.music, 2);
    if (loading) {
        loading->SetLoadingProgress(1);
        co_yield NextFrame();  // so that the full bar is seen
        co_yield Veltrane::UI::WaitForWindowHide(loading);
    }
    for (auto& key : opening.windows) Core::UI->ShowWindow(key);
}

void Opening::OnDestroy() {
    if (playing) playing->FadeOut(1);
}

void HomeWindow::Describe(TypeBuilder<HomeWindow>& type) {
    type.Method("AskToLeave", &HomeWindow::AskToLeave)
        .Method("Leave", &HomeWindow::Leave)
        .Method("GoOut", &HomeWindow::GoOut)
        .Method("ShowNextLanguage", &HomeWindow::ShowNextLanguage)
        .Method("SwitchMusic", &HomeWindow::SwitchMusic);
}

void HomeWindow::ProcessBackRequest() {
    if (IsVisible()) AskToLeave();  // ignore the back key while another window replaces this one
}

void HomeWindow::AskToLeave() {
    auto dialog = Core::UI ? Core::UI->GetWindow<Veltrane::UI::IMessageDialogWindow>() : nullptr;
    if (!dialog) return Leave();
    dialog->Show("leave/question", "", {"leave/stay", "leave/leave"}, [](int32_t button) {
        if (button == 1) Leave();
    });
}

void HomeWindow::Leave() { App::Current().Quit(); }

void HomeWindow::GoOut() {
    World::Current().Load("Drive")->Done.Add([] {
        auto guide = World::Current().Create("Guide");
        guide->Add<WayBack>();
        guide->Add<Opening>()->music = "music_city";
    });
}

void WayBack::OnFrame() {
    if (Game::DesktopInput::WentDown(Key::Back)) World().Load("Start");
}

void HomeWindow::ShowNextLanguage() {
    if (!Core::Localization) return;
    auto& all = Core::Localization->GetAllLanguages();
    auto active = std::ranges::find(all, Core::Localization->ActiveLanguage());
    if (active == all.end()) return;
    Core::Localization->SetActiveLanguage(active + 1 == all.end() ? all.front() : active[1]);
}

void HomeWindow::SwitchMusic() {
    using Veltrane::Audio::SoundType;
    if (Core::Audio) Core::Audio->SetMute(!Core::Audio->IsMuted(SoundType::Music), SoundType::Music, 0.5f);
}

void RegisterControlsWindow(TypeRegistry& types);

void RegisterStartTypes(TypeRegistry& types) {
    types.InAssembly("Veltrane");
    RegisterControlsWindow(types);
    RegisterFirstScene(types);
    AddComponent<Opening>(types, "Start.Opening");
    AddComponent<HomeWindow, Veltrane::UI::StandardWindow>(types, "Start.HomeWindow");
    AddComponent<TurningCar>(types, "Start.TurningCar");
    AddComponent<PromotionKeys>(types, "Start.PromotionKeys");
    AddComponent<WayBack>(types, "Start.WayBack");
}
