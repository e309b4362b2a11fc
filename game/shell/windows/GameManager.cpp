#include "game/shell/windows/GameManager.h"

#include <algorithm>

#include "game/base/FindWindow.h"
#include "game/base/Later.h"
#include "game/base/LocalizeKeys.h"
#include "game/base/PlaySound.h"
#include "game/missions/MissionProgress.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/shell/windows/MessageWindows.h"
#include "game/shell/windows/PhoneHUD.h"
#include "platform/input/Input.h"
#include "platform/scene/World.h"

namespace Game {

using Veltrane::UI::IWindow;

namespace {

/// Once: who plays on knows that it is for today only.
void TellThatNothingIsKept() {
    static Static<bool> isTold;
    auto window = isTold ? nullptr : FindWindow<QuestionWindow>();
    if (!window) return;
    isTold = true;
    using Keys = LocalizeKeys;
    if (Storage::Current().CouldBeRead()) {
        window->Apologize(Keys::NotSaved_Key, Keys::NotSaved_Default);
    } else {
        window->Apologize(Keys::NotOpened_Key, Keys::NotOpened_Default);
    }
}

/// Whatever the player has reached, bought or chosen outlives a killed program from then on. Where nothing
/// was stored there is nothing to save.
Routine KeepProgress() {
    while (true) {
        co_yield RealSeconds(2);
        auto& storage = Storage::Current();
        if (!storage.Save() || !storage.CouldBeRead()) TellThatNothingIsKept();
    }
}

}  // namespace

void GameManager::Describe(TypeBuilder<GameManager>& type) {
    type.Field<&GameManager::showGameplayWindowOnFirstShow>()
        .Method("PauseGameButton", &GameManager::PauseGameButton)
        .Method("ResumeGame", &GameManager::ResumeGame)
        .Method("ReloadLevel", &GameManager::ReloadLevel)
        .Method("ReloadLevelDelay", &GameManager::ReloadLevelDelay);
}

void GameManager::OnCreate() {
    Ins = this;
    Clock::Current().holds.EndAll();
    Clock::Current().SetScale(1);
    IsGamePaused = false;
    GameState::IsPlayerAway = false;
    for (auto weapon : {"Weapon Fists", "Weapon Assault Rifles", "Pistol"}) StoredInt{weapon} = 5;
}

void GameManager::OnStart() {
    StartRoutine(OpenScene(*this));
    StartRoutine(KeepProgress());
}
void GameManager::OnDestroy() { pause.Release(); }

// The first windows

/// The windows of the program's first scene are known only when the whole SDK is up. Later ones open at once,
/// or the scene would be seen for a frame.
Routine GameManager::OpenScene(GameManager& manager) {
    auto isReady = [] { return Core::IsInitialized() && Core::UI; };
    if (!isReady()) co_yield Until(isReady);
    Core::UI->WindowWillHide().Add(&manager, &GameManager::HandleWindowWillHide);
    Core::UI->WindowWillShow().Add(&manager, &GameManager::HandleWindowWillShow);
    Core::UI->WindowUnfocused().Add(&manager, &GameManager::NoticeAttention);
    Core::UI->WindowFocused().Add(&manager, &GameManager::NoticeAttention);
    if (auto menu = FindWindow<MainMenuWindow>()) menu->HideWithoutTransition();
    if (auto game = FindWindow<GameplayWindow>()) game->HideWithoutTransition();
    manager.StartWindowSequence();
}

void GameManager::StartWindowSequence() {
    if (auto loading = FindWindow<LoadingWindow>()) loading->ShowWithoutTransition();
    if (FindWindow<ChooseCharacterWindow>()) return;  // goes on when the loading window hides
    if (showGameplayWindowOnFirstShow && IsFirstShow) {
        ShowFirst(FindWindow<GameplayWindow>());
    } else {
        ShowMenuOrGame();
    }
    IsFirstShow = false;
}

void GameManager::HandleWindowWillHide(IWindow& window) {
    if (Input::Current().WentDown(Key::Back)) PlayClick();
    if (!dynamic_cast<LoadingWindow*>(&window)) return;
    auto choice = FindWindow<ChooseCharacterWindow>();
    if (!choice) return;
    if (ChooseCharacterWindow::IsFirstShow) {
        wasFirstWindowAsked = true;
        choice->ShowWithoutTransition();
    } else {
        ShowMenuOrGame();
    }
}

void GameManager::ShowMenuOrGame() {
    if (auto menu = FindWindow<MainMenuWindow>()) {
        ShowFirst(menu);
    } else {
        ShowFirst(FindWindow<GameplayWindow>());
    }
}

void GameManager::ShowFirst(IWindow* window) {
    wasFirstWindowAsked = true;
    if (window) window->Show();
}

// Pause

/// Not while the scene opens: the loading window, which is soon there, waits for a time that would never
/// come.
void GameManager::PauseGameButton() {
    auto loading = FindWindow<LoadingWindow>();
    if (!wasFirstWindowAsked || (loading && !loading->IsHidden())) return;
    pause.Take();
    IsGamePaused = true;
    if (auto menu = FindWindow<MainMenuWindow>()) menu->Show();
}

void GameManager::ResumeGame() {
    pause.Release();
    IsGamePaused = false;
}

/// Whichever way the player has taken back into the game.
void GameManager::HandleWindowWillShow(IWindow& window) {
    if (pause.IsTaken() && dynamic_cast<GameplayWindow*>(&window)) ResumeGame();
}

/// He plays on while the phone rings. The mission's clock stands still while he doesn't.
void GameManager::NoticeAttention(const IWindow&) {
    auto window = Core::UI->GetCurrentFocusedWindow();
    auto isAway = window && !dynamic_cast<GameplayWindow*>(window) && !dynamic_cast<PhoneHUD*>(window);
    if (isAway == std::exchange(*GameState::IsPlayerAway, isAway)) return;
    auto now = Clock::Current().UtcNow();
    if (isAway) {
        leftAt = now;
    } else if (MissionProgress::IsMissionInitialized) {
        DateTime start = MissionProgress::MissionStartTime;
        MissionProgress::MissionStartTime =
            DateTime{start.ticks + (now.ticks - std::max(leftAt, start).ticks)};
    }
}

// Once more

void GameManager::ReloadLevelDelay(float delay) {
    AfterRealSeconds(*this, delay, [](GameManager& manager) { manager.ReloadLevel(); });
}

void GameManager::ReloadLevel() {
    int32_t attempts = MissionProgress::PlayerMissionsAttempts;
    if (attempts >= 1) MissionProgress::PlayerMissionsAttempts = attempts + 1;
    if (auto loading = FindWindow<LoadingWindow>()) loading->ShowWithoutTransition();
    World().Load(Owner().InScene()->Name());
}

void RegisterGameManager(TypeRegistry& types) { AddComponent<GameManager>(types, "Game.GameManager"); }

}  // namespace Game
