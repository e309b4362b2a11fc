#include "game/shell/stores/NotificationsWindow.h"

#include "game/base/FindWindow.h"
#include "game/shell/windows/ResultsWindow.h"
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

Routine NotificationsWindow::Tell(NotificationsWindow& window) {
    auto entry = window.achievementNotification;
    auto effect = entry->Find<Effect>();
    if (ResultsWindow::IsShown) co_yield IsClosed<ResultsWindow>();  // it would cover what they say
    entry->Owner().SetActive(true);
    if (effect) effect->PlayReverse();
    co_yield Seconds(4);
    if (effect) effect->Play();
    co_yield Seconds(1);
    entry->Owner().SetActive(false);
    window.Hide();
    co_yield NextFrame();
}

void RegisterNotificationsWindow(TypeRegistry& types) {
    AddComponent<NotificationsWindow, Veltrane::UI::HudWindow>(types, "Game.NotificationsWindow");
}

}  // namespace Game
