#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "platform/core/Clock.h"
#include "platform/core/Routine.h"
#include "platform/scene/Component.h"

namespace Game {

/// Calls the player back a day after he has left, unless he came by himself.
class LocalNotificationBinding : public Component {
public:
    static void Describe(TypeBuilder<LocalNotificationBinding>& type);

    std::vector<std::string> notificationKeysText;  ///< translated; one of them is told

    static inline Static<bool> isPushRegistered{false}, isChannelInited{false};

    void ScheduleNotifications() const;  ///< one for tomorrow, in place of all others
    static void ClearNotifications();
    static void RegisterPush();  ///< once in a program's life

    void OnCreate() override;
    void OnStart() override;

private:
    void ApplicationPaused(bool paused) const;
    static void ScheduleGameNotification(const std::string& message, DateTime fireTime);
};

}  // namespace Game
