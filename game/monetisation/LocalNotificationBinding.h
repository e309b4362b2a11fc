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

    void OnCreate() override;
    void OnStart() override;

private:
    static Routine TryRegisterPush();
    void ApplicationPaused(bool paused) const;
    void ScheduleNotifications() const;
    static void ScheduleGameNotification(const std::string& message, DateTime fireTime);
    static void ClearNotifications();
};

}  // namespace Game
