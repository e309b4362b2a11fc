#pragma once

#include "game/shell/stores/AchievementsWindow.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

/// Tells of an achievement, for a few seconds.
class NotificationsWindow : public Veltrane::UI::HudWindow {
public:
    static void Describe(TypeBuilder<NotificationsWindow>& type);

    Ref<UIAchievementEntry> achievementNotification;  ///< its effect, backward, brings it into view

    void ShowNotification(const AchievementsWindow::AchievementParameters& achievement);

private:
    static Routine Tell(NotificationsWindow& window);
    Routine telling;
};

}  // namespace Game
