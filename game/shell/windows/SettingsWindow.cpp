#include "game/shell/windows/SettingsWindow.h"

#include "game/base/Show.h"
#include "game/world/effects/DynamicResolution.h"
#include "platform/audio/Audio.h"
#include "platform/render/Scenery.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/core/Core.h"

namespace Game {
namespace {

constexpr PictureSettings Fine{60, ShadowResolution::VeryHigh, 1, 2},
    Fast{40, ShadowResolution::Low, 0.5f, 1};

void Toggle(const StoredFlag& setting) { setting = !setting; }

}  // namespace

void SettingsWindow::Describe(TypeBuilder<SettingsWindow>& type) {
    type.Field<&SettingsWindow::hqOn>()
        .Field<&SettingsWindow::hqOff>()
        .Field<&SettingsWindow::audioOn>()
        .Field<&SettingsWindow::audioOff>()
        .Field<&SettingsWindow::vibrationOn>()
        .Field<&SettingsWindow::vibrationOff>()
        .Field<&SettingsWindow::qualityResolutionLow>()
        .Field<&SettingsWindow::qualityResolutionHQ>()
        .Method("ButtonChangeAudio", &SettingsWindow::ButtonChangeAudio)
        .Method("ButtonChangeHQ", &SettingsWindow::ButtonChangeHQ)
        .Method("ButtonChangeVibration", &SettingsWindow::ButtonChangeVibration);
}

void SettingsWindow::Initialize() {
    Mute();
    UpdateHQ();
    UpdateView();
    StandardWindow::Initialize();
}

void SettingsWindow::ButtonChangeAudio() {
    Toggle(AudioEnabled);
    Mute();
    UpdateView();
}

void SettingsWindow::ButtonChangeHQ() {
    Toggle(HighQuality);
    UpdateHQ();
    UpdateView();
}

void SettingsWindow::ButtonChangeVibration() {
    Toggle(VibrationEnabled);
    UpdateView();
}

void SettingsWindow::ApplySoundSetting() {
    static SilenceHold silence;
    silence.Release();  // otherwise a hold on the sound of an earlier App would count as taken
    if (!AudioEnabled) silence.Take();
}

/// Applies the sound setting to the SDK's audio service and to the sounds of the 3D world, which that service
/// doesn't control.
void SettingsWindow::Mute() {
    ApplySoundSetting();
    if (Core::Audio) Core::Audio->SetMute(!AudioEnabled);
}

void SettingsWindow::UpdateHQ() {
    Scenery::Current().settings = HighQuality ? Fine : Fast;
    for (auto& adapts : {qualityResolutionHQ, qualityResolutionLow}) {
        auto resolution = adapts ? adapts->Find<DynamicResolution>() : nullptr;
        if (resolution) resolution->Initialize();
    }
    SetActive(qualityResolutionHQ, HighQuality);
    SetActive(qualityResolutionLow, !HighQuality);
}

void SettingsWindow::UpdateView() {
    SetActive(hqOn, HighQuality);
    SetActive(hqOff, !HighQuality);
    SetActive(audioOn, AudioEnabled);
    SetActive(audioOff, !AudioEnabled);
    SetActive(vibrationOn, VibrationEnabled);
    SetActive(vibrationOff, !VibrationEnabled);
}

void RegisterSettingsWindow(TypeRegistry& types) {
    AddComponent<SettingsWindow, Veltrane::UI::StandardWindow>(types, "Game.SettingsWindow");
}

}  // namespace Game
