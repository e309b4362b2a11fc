// What happens between missions: menus open and close, a rating is asked for, the phone rings.

#include <algorithm>

#include "game/base/FindWindow.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/hud/IndicatorHintArrow.h"
#include "game/shell/hud/KestrowManager.h"
#include "game/shell/hud/TutorialManager.h"
#include "game/shell/missions/EndOfMission.h"
#include "game/shell/missions/GameManager.h"
#include "game/shell/missions/MissionController.h"
#include "game/shell/missions/MissionWindow.h"
#include "game/shell/stores/AchievementsWindow.h"
#include "game/shell/stores/CarStoreWindow.h"
#include "game/shell/stores/CharactersWindow.h"
#include "game/shell/stores/GunStoreWindow.h"
#include "game/shell/stores/StoreWindow.h"
#include "game/shell/windows/LanguageWindow.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/shell/windows/MissionsWindow.h"
#include "game/shell/windows/PhoneHUD.h"
#include "game/shell/windows/RateMeWindow.h"
#include "game/shell/windows/ResultsWindow.h"
#include "game/shell/windows/SettingsWindow.h"
#include "game/shell/windows/ShowLater.h"

namespace Game {

namespace {

/// In scenes without a main menu the panel of upgrades stands for it.
Until IsMenuClosed() {
    return Until([menu = Ref(FindWindow<MainMenuWindow>()), game = Ref(FindWindow<GameplayWindow>())] {
        if (menu) return menu->IsHidden();
        return !game || !game->upgradeButtonState;
    });
}

/// The player is out in the world and has nothing else to do.
Until IsReadyForMission() {
    return Until([game = Ref(FindWindow<GameplayWindow>()), rating = Ref(FindWindow<RateMeWindow>()),
                  results = Ref(FindWindow<ResultsWindow>())] {
        return (!game || game->IsVisible()) && (!rating || rating->IsHidden()) &&
               (!results || results->IsHidden()) && !MissionController::IsMissionInitialized;
    });
}

bool IsNothingTaught() { return !KestrowManager::IsTutorialActive() && !TutorialManager::IsTutorialActive; }

void OpenMenu() {
    if (auto menu = FindWindow<MainMenuWindow>()) {
        menu->Show();
    } else if (auto game = FindWindow<GameplayWindow>()) {
        game->ShowMainMenuUI();
    }
}

void Ring() {
    if (auto phone = FindWindow<PhoneHUD>()) phone->Show();
}

/// After a won mission, when it is due. True when it will be asked for.
bool AskForRating(float delay) {
    if (!std::exchange(*MissionController::afterCompletedMission, false)) return false;
    auto rating = FindWindow<RateMeWindow>();
    if (!rating || !rating->CanShowRateMeWindow()) return false;
    ShowLater(rating, delay);
    return true;
}

}  // namespace

// The first mission of a scene

void MissionController::WaitForFirstMission() { Continue(CallForFirstMission(*this)); }

Routine MissionController::CallForFirstMission(MissionController& controller) {
    co_yield EndOfFrame();
    co_yield Seconds(3);
    co_yield EndOfFrame();
    co_yield Until([] {
        auto manager = GameManager::Ins->Get();
        return !manager || manager->WasFirstWindowAsked();
    });
    co_yield IsClosed<ChooseCharacterWindow>();
    co_yield IsMenuClosed();
    co_yield IsReadyForMission();
    do {  // the first lesson begins a moment after the game
        co_yield Until(IsNothingTaught);
        co_yield Seconds(1);
    } while (!IsNothingTaught());
    co_yield IsReadyForMission();
    if (controller.GetCurrentMissionDetails()) Ring();
}

// The next one

void MissionController::StartNextMission(float dalay) {
    if (failing.IsRunning()) return;
    isWon.reset();
    Continue(CallForNextMission(*this, dalay));
}

Routine MissionController::CallForNextMission(MissionController& controller, float dalay) {
    auto next = controller.GetCurrentMissionDetails();
    auto isRatingAsked = AskForRating(next && next->skipPhone ? 0.5f : 1.5f);
    OpenMenu();
    if (!next) co_return;
    co_yield Seconds(next->skipPhone ? 1 : 1.5f);
    co_yield IsClosed<RateMeWindow>();
    co_yield Seconds(std::max(next->phoneDelay - 1.5f, 0.5f));
    co_yield IsClosed<GunStoreWindow>();
    co_yield IsClosed<CarStoreWindow>();
    co_yield IsClosed<AchievementsWindow>();
    co_yield IsClosed<SettingsWindow>();
    co_yield IsClosed<LanguageWindow>();
    co_yield IsClosed<StoreWindow>();
    if (!next->skipPhone && !isRatingAsked) co_yield Seconds(dalay);
    co_yield IsMenuClosed();
    co_yield IsReadyForMission();
    if (next->skipPhone) {
        controller.ShowMission(next);
    } else {
        Ring();
    }
}

void MissionController::ShowMission(MissionDetails* missionDetails) {
    Continue(BeginWithDescription(*this, missionDetails));
}

Routine MissionController::BeginWithDescription(MissionController& controller, MissionDetails* details) {
    IndicatorHintArrow::hideIndicator = false;
    auto window = Ref(FindWindow<MissionWindow>());
    if (!window) co_return;
    window->Hide();
    co_yield Seconds(1);
    controller.ActiveCurrentMissionAssets();
    if (window) window->ShowCurrentMission(details);
}

/// The description comes last: it takes the back key and lies above the list.
void MissionController::ShowHideMission() {
    IndicatorHintArrow::hideIndicator = false;
    ActiveCurrentMissionAssets();
    if (auto window = FindWindow<MissionsWindow>()) {
        if (window->IsHidden()) {
            window->Show();
        } else {
            window->Hide();
        }
    }
    if (auto window = FindWindow<MissionWindow>()) {
        if (window->IsHidden()) {
            window->ShowCurrentMission(GetCurrentMissionDetails());
            if (auto list = FindWindow<MissionsWindow>()) list->ShowBelow(*window);
        } else {
            window->Hide();
        }
    }
}

/// Only one of these sequences leads to a mission. It ends when the player has taken one.
void MissionController::Continue(Routine sequence) {
    StopRoutine(waiting);
    waiting = sequence;
    StartRoutine(std::move(sequence));
}

void MissionController::StopWaiting() {
    StopRoutine(std::exchange(waiting, {}));
    auto phone = FindWindow<PhoneHUD>();
    if (!phone || phone->IsHidden()) return;
    phone->StopRingingAudio();
    phone->HideWithoutTransition();
}

// Once more

void MissionController::MissionFail() {
    if (failing.IsRunning()) return;
    StopWaiting();
    failing = StartRoutine(BeginAnew(*this));
}

/// A mission that was won before the player died counts first: its page is still to come.
Routine MissionController::BeginAnew(MissionController& controller) {
    co_yield Until([&controller] { return controller.isWon != true || !IsMissionInitialized; });
    co_yield Seconds(0.1f);
    co_yield EndOfFrame();
    ShowEmptyWindow();
    co_yield EndOfFrame();
    co_yield Seconds(0.5f);
    co_yield IsClosed<MissionWindow>();
    co_yield IsClosed<ResultsWindow>();
    co_yield Seconds(1);
    if (auto manager = GameManager::Ins->Get()) manager->ReloadLevel();
}

}  // namespace Game
