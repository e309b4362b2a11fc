#pragma once

#include "game/base/GameState.h"
#include "platform/core/Clock.h"
#include "platform/scene/SceneObject.h"

namespace Veltrane::UI {
class IWindow;
}

namespace Game {

/// Opens a game scene: its loading window, then the choice of a character, the main menu or the game itself.
/// Pauses the game, and begins the scene anew after a failure.
class GameManager : public Component {
public:
    static void Describe(TypeBuilder<GameManager>& type);

    static inline Static<WeakRef<GameManager>> Ins;
    static constexpr auto& IsGamePaused = GameState::IsGamePaused;
    /// Only for scenes without a choice of character. Where there is one, the ChooseCharacterWindow knows.
    static inline const StoredFlag IsFirstShow{"IsFirstShowWithoutChoice", FlagForm::One, true};

    bool showGameplayWindowOnFirstShow = false;

    void StartWindowSequence();
    bool WasFirstWindowAsked() const { return wasFirstWindowAsked; }  ///< after the loading window
    void PauseGameButton();
    void ResumeGame();  ///< ends the pause; so does the GameplayWindow when it shows
    void ReloadLevel();
    void ReloadLevelDelay(float delay);  ///< seconds of real time

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    static Routine OpenScene(GameManager& manager);
    void HandleWindowWillHide(Veltrane::UI::IWindow& window);
    void HandleWindowWillShow(Veltrane::UI::IWindow& window);
    void NoticeAttention(const Veltrane::UI::IWindow&);
    void ShowMenuOrGame();
    void ShowFirst(Veltrane::UI::IWindow* window);

    bool wasFirstWindowAsked = false;
    TimeHold pause;
    DateTime leftAt;  ///< when he last left the game for another window
};

}  // namespace Game
