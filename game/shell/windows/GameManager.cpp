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
#include "platform/device/Device.h"
#include "platform/input/Input.h"
#include "platform/scene/World.h"

namespace Game {

using Veltrane::UI::IWindow;

namespace {

/// Tells the player, only once, that his progress can't be saved.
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

/// Saves the player's progress every two seconds, so that it isn't lost when the program is killed. Save()
/// writes only if something has changed.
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

/// In the program's first scene, waits until the whole SDK is initialized: only then the windows are known.
/// In later scenes it must not wait, or the scene would be visible for a frame.
Routine GameManager::OpenScene(GameManager& manager) {
    auto isReady = [] { return Core::IsInitialized() && Core::UI; };
    if (!isReady()) co_yield Until(isReady);
    Core::UI->WindowWillHide().Add(&manager, &GameManager::HandleWindowWillHide);
    Core::UI->WindowWillShow().Add(&manager, &GameManager::HandleWindowWillShow);
    Core::UI->WindowUnfocused().Add(&manager, &GameManager::HandleWindowFocus);
    Core::UI->WindowFocused().Add(&manager, &GameManager::HandleWindowFocus);
    if (auto menu = FindWindow<MainMenuWindow>()) menu->HideWithoutTransition();
    if (auto game = FindWindow<GameplayWindow>()) game->HideWithoutTransition();
    manager.StartWindowSequence();
}

void GameManager::StartWindowSequence() {
    if (auto loading = FindWindow<LoadingWindow>()) loading->ShowWithoutTransition();
    // In a scene with a ChooseCharacterWindow, HandleWindowWillHide() opens the first window when the
    // loading window closes.
    if (FindWindow<ChooseCharacterWindow>()) return;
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

/// Does nothing while the scene opens. The loading window closes after some game time, which a pause would
/// stop.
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

/// Ends the pause as soon as the GameplayWindow shows, no matter how the player got back to it.
void GameManager::HandleWindowWillShow(IWindow& window) {
    if (pause.IsTaken() && dynamic_cast<GameplayWindow*>(&window)) ResumeGame();
}

/// Notes whether the player looks at another program, or at a window other than the game and the phone. The
/// mission's clock stands still meanwhile.
void GameManager::NoticeAttention() {
    auto window = Core::UI ? Core::UI->GetCurrentFocusedWindow() : nullptr;
    auto isInMenu = window && !dynamic_cast<GameplayWindow*>(window) && !dynamic_cast<PhoneHUD*>(window);
    auto isAway = isInMenu || !Device::Current().hasFocus;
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
