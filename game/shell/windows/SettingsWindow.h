#pragma once

#include "game/base/GameState.h"
#include "platform/audio/Audio.h"
#include "platform/scene/SceneObject.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

/// What the player sets: sound, vibration, and whether the picture is fine or fast.
class SettingsWindow : public Veltrane::UI::StandardWindow {
public:
    static void Describe(TypeBuilder<SettingsWindow>& type);

    static constexpr auto& AudioEnabled = GameState::AudioEnabled;
    static inline const StoredFlag HighQuality{"HighQuality", FlagForm::One, true};
    static constexpr auto& VibrationEnabled = GameState::VibrationEnabled;

    Ref<SceneObject> hqOn, hqOff, audioOn, audioOff, vibrationOn, vibrationOff;
    Ref<SceneObject> qualityResolutionLow, qualityResolutionHQ;  ///< what adapts the resolution in each

    void ButtonChangeAudio();
    void ButtonChangeHQ();
    void ButtonChangeVibration();
    void UpdateView();

    void OnCreate() override;

protected:
    void Initialize() override;

private:
    void Mute();
    void UpdateHQ();

    SilenceHold silence;  ///< while the player wants no sound
};

}  // namespace Game
