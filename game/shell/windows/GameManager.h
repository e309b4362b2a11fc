#pragma once

#include "game/base/GameState.h"
#include "platform/core/Clock.h"
#include "platform/scene/SceneObject.h"

namespace Veltrane::UI {
class IWindow;
}

namespace Game {

/// Opens a game scene: first its loading window, then the choice of a character, the main menu or the game
/// itself. Also pauses the game, and reloads the scene after a failed mission.
class GameManager : public Component {
public:
    static void Describe(TypeBuilder<GameManager>& type);

    static inline Static<WeakRef<GameManager>> Ins;
    static constexpr auto& IsGamePaused = GameState::IsGamePaused;
    /// True until the first window has opened once. Only for scenes without a ChooseCharacterWindow; the
    /// others use ChooseCharacterWindow::IsFirstShow.
    static inline const StoredFlag IsFirstShow{"IsFirstShowWithoutChoice", FlagForm::One, true};

    bool showGameplayWindowOnFirstShow = false;

    void StartWindowSequence();
    /// Whether the loading window is over, and the first window after it has been opened.
    bool WasFirstWindowAsked() const { return wasFirstWindowAsked; }
    void PauseGameButton();
    void ResumeGame();  ///< ends the pause; called whenever the GameplayWindow shows
    void ReloadLevel();
    void ReloadLevelDelay(float delay);  ///< after `delay` seconds of real time

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void OnApplicationFocus(bool) override { NoticeAttention(); }

private:
    static Routine OpenScene(GameManager& manager);
    void HandleWindowWillHide(Veltrane::UI::IWindow& window);
    void HandleWindowWillShow(Veltrane::UI::IWindow& window);
    void HandleWindowFocus(const Veltrane::UI::IWindow&) { NoticeAttention(); }
    void NoticeAttention();
    void ShowMenuOrGame();
    void ShowFirst(Veltrane::UI::IWindow* window);

    bool wasFirstWindowAsked = false;
    TimeHold pause;
    DateTime leftAt;  ///< when the player last left the game for another window or program
};

}  // namespace Game
