// The part of MissionController between missions: menus open and close, the player is asked for a rating, and
// the phone rings.

#include <algorithm>

#include "game/missions/EndOfMission.h"
#include "game/missions/IMissionScreens.h"
#include "game/missions/MissionController.h"

namespace Game {

using Page = IMissionScreens::Page;

static const IMissionScreens& Screens() { return *IMissionScreens::Instance; }

// The first mission of a scene

void MissionController::WaitForFirstMission() { Continue(CallForFirstMission(*this)); }

Routine MissionController::CallForFirstMission(MissionController& controller) {
    co_yield EndOfFrame();
    co_yield Seconds(3);
    co_yield EndOfFrame();
    co_yield Screens().IsSceneOpen();
    co_yield Screens().IsMenuClosed();
    co_yield Screens().IsPlayerFree();
    do {  // check again after a second: the first tutorial starts a moment after the game
        co_yield Until([] { return Screens().IsNothingTaught(); });
        co_yield Seconds(1);
    } while (!Screens().IsNothingTaught());
    co_yield Screens().IsPlayerFree();
    if (controller.GetCurrentMissionDetails()) Screens().Ring();
}

// The next mission

void MissionController::StartNextMission(float dalay) {
    if (failing.IsRunning()) return;
    isWon.reset();
    Continue(CallForNextMission(*this, dalay));
}

Routine MissionController::CallForNextMission(MissionController& controller, float dalay) {
    auto next = controller.GetCurrentMissionDetails();
    auto isRatingAsked = std::exchange(*afterCompletedMission, false) &&
                         Screens().AskForRating(next && next->skipPhone ? 0.5f : 1.5f);
    Screens().OpenMenu();
    if (!next) co_return;
    co_yield Seconds(next->skipPhone ? 1 : 1.5f);
    co_yield Screens().IsClosed(Page::Rating);
    co_yield Seconds(std::max(next->phoneDelay - 1.5f, 0.5f));
    co_yield Screens().AreStoresClosed();
    if (!next->skipPhone && !isRatingAsked) co_yield Seconds(dalay);
    co_yield Screens().IsMenuClosed();
    co_yield Screens().IsPlayerFree();
    if (next->skipPhone) {
        controller.ShowMission(next);
    } else {
        Screens().Ring();
    }
}

void MissionController::ShowMission(MissionDetails* missionDetails) {
    Continue(BeginWithDescription(*this, missionDetails));
}

Routine MissionController::BeginWithDescription(MissionController& controller, MissionDetails* details) {
    GameState::hideIndicator = false;
    if (!Screens().HideDescription()) co_return;
    co_yield Seconds(1);
    controller.ActiveCurrentMissionAssets();
    Screens().ShowDescription(details);
}

void MissionController::ShowHideMission() {
    GameState::hideIndicator = false;
    ActiveCurrentMissionAssets();
    Screens().ShowOrHideOffer(GetCurrentMissionDetails());
}

/// Runs a routine that leads to the next mission, and stops the previous one. When a mission starts,
/// StopWaiting() stops the routine.
void MissionController::Continue(Routine sequence) {
    StopRoutine(waiting);
    waiting = sequence;
    StartRoutine(std::move(sequence));
}

void MissionController::StopWaiting() {
    StopRoutine(std::exchange(waiting, {}));
    Screens().StopRinging();
}

// After a failure

void MissionController::MissionFail() {
    if (failing.IsRunning()) return;
    StopWaiting();
    failing = StartRoutine(BeginAnew(*this));
}

/// Reloads the scene as soon as the results are closed. If the player won before he died, it first waits
/// until MissionCompleted() has stored the win.
Routine MissionController::BeginAnew(MissionController& controller) {
    co_yield Until([&controller] { return controller.isWon != true || !IsMissionInitialized; });
    co_yield Seconds(0.1f);
    co_yield EndOfFrame();
    EndOfMission::OnResultsAwaited.Raise();
    co_yield EndOfFrame();
    co_yield Seconds(0.5f);
    co_yield Screens().IsClosed(Page::Description);
    co_yield Screens().IsClosed(Page::Results);
    co_yield Seconds(1);
    Screens().BeginSceneAnew();
}

}  // namespace Game
