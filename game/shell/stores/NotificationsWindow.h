#pragma once

#include "game/shell/stores/AchievementsWindow.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

/// Shows for a few seconds that an achievement is completed.
class NotificationsWindow : public Veltrane::UI::HudWindow {
public:
    static void Describe(TypeBuilder<NotificationsWindow>& type);

    /// The entry that shows the achievement. Its effect moves it out of view or, played backwards, into view.
    Ref<UIAchievementEntry> achievementNotification;

    void ShowNotification(const AchievementsWindow::AchievementParameters& achievement);

private:
    static Routine Tell(NotificationsWindow& window);
    Routine telling;
};

}  // namespace Game
