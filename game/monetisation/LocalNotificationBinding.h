#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "platform/core/Clock.h"
#include "platform/core/Routine.h"
#include "platform/scene/Component.h"

namespace Game {

/// Reminds the player of the game with a notification, one day after he has left it. Cancels it when he
/// returns.
class LocalNotificationBinding : public Component {
public:
    static void Describe(TypeBuilder<LocalNotificationBinding>& type);

    std::vector<std::string> notificationKeysText;  ///< translation keys; a random one is shown

    static inline Static<bool> isPushRegistered{false}, isChannelInited{false};

    void ScheduleNotifications() const;  ///< replaces all notifications with one for tomorrow
    static void ClearNotifications();
    static void RegisterPush();  ///< only the first call has an effect

    void OnCreate() override;
    void OnStart() override;

private:
    void ApplicationPaused(bool paused) const;
    static void ScheduleGameNotification(const std::string& message, DateTime fireTime);
};

}  // namespace Game
