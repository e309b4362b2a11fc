#pragma once

#include "game/base/GameState.h"
#include "platform/scene/SceneObject.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

/// The player's settings: sound, vibration and picture quality.
class SettingsWindow : public Veltrane::UI::StandardWindow {
public:
    static void Describe(TypeBuilder<SettingsWindow>& type);

    static constexpr auto& AudioEnabled = GameState::AudioEnabled;
    static inline const StoredFlag HighQuality{"HighQuality", FlagForm::One, true};
    static constexpr auto& VibrationEnabled = GameState::VibrationEnabled;

    Ref<SceneObject> hqOn, hqOff, audioOn, audioOff, vibrationOn, vibrationOff;
    /// Objects with a DynamicResolution component. Only the one for the chosen picture quality is active.
    Ref<SceneObject> qualityResolutionLow, qualityResolutionHQ;

    void ButtonChangeAudio();
    void ButtonChangeHQ();
    void ButtonChangeVibration();
    void UpdateView();

    /// Silences all sounds if the player has switched the sound off. Call this after each change of the
    /// setting, and whenever a scene has been loaded: most scenes have no settings window that would do it.
    static void ApplySoundSetting();

protected:
    void Initialize() override;

private:
    void Mute();
    void UpdateHQ();
};

}  // namespace Game
