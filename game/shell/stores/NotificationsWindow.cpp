#include "game/shell/stores/NotificationsWindow.h"

#include <limits>

#include "game/base/FindWindow.h"
#include "game/missions/MissionProgress.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/windows/ResultsWindow.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/Clock.h"
#include "sdk/effects/Effect.h"

namespace Game {

using Veltrane::Effects::Effect;

void NotificationsWindow::Describe(TypeBuilder<NotificationsWindow>& type) {
    type.Field<&NotificationsWindow::achievementNotification>();
}

void NotificationsWindow::ShowNotification(const AchievementsWindow::AchievementParameters& achievement) {
    if (!achievementNotification) return;
    Show();
    StopRoutine(telling);
    achievementNotification->SetData(achievement);
    telling = StartRoutine(Tell(*this));
}

/// Whether a notification can show. It needs the running game: in menus it would cover titles, and on a
/// results page the text.
static bool HasRoom(const GameplayWindow* game) {
    return (!game || game->IsVisible()) && !ResultsWindow::IsShown;
}

/// Waits until HasRoom() equals `isWanted`, but no longer than `seconds` of game time.
static Until WaitForRoom(bool isWanted, double seconds = std::numeric_limits<double>::infinity()) {
    auto end = Clock::Current().Time() + seconds;
    return Until([game = Ref(FindWindow<GameplayWindow>()), isWanted, end] {
        return HasRoom(game.Get()) == isWanted || Clock::Current().Time() >= end;
    });
}

/// During a mission, puts the window on the right, because the middle shows the mission's progress and the
/// arrow. Between missions it is in the middle, because the phone rings at the side.
static void ChoosePlace(NotificationsWindow& window) {
    // Canvas units: half the width of the mission's progress bar, and half the width of this window.
    constexpr float HalfOfBar = 245, HalfOfNews = 340;
    auto isOnMission = bool{MissionProgress::IsMissionInitialized};
    auto& place = Rectangle::Of(window.Owner());
    place.SetAnchors({0.5f, 0}, {isOnMission ? 1 : 0.5f, 1});
    place.SetOffsets({isOnMission ? HalfOfBar : -HalfOfNews, 0}, {isOnMission ? 0 : HalfOfNews, 0});
}

Routine NotificationsWindow::Tell(NotificationsWindow& window) {
    auto entry = window.achievementNotification;
    auto effect = entry->Find<Effect>();
    if (!HasRoom(FindWindow<GameplayWindow>())) {
        entry->Owner().SetActive(false);
        co_yield WaitForRoom(true);
    }
    ChoosePlace(window);
    entry->Owner().SetActive(true);
    if (effect) effect->PlayReverse();
    co_yield WaitForRoom(false, 4);
    if (effect) effect->Play();
    co_yield WaitForRoom(false, 1);
    entry->Owner().SetActive(false);
    window.Hide();
    co_yield NextFrame();
}

void RegisterNotificationsWindow(TypeRegistry& types) {
    AddComponent<NotificationsWindow, Veltrane::UI::HudWindow>(types, "Game.NotificationsWindow");
}

}  // namespace Game
