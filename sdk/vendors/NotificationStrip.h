#pragma once

#include <memory>

#include "platform/core/Ref.h"
#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace platform {
struct Notification;
class SceneObject;
}  // namespace platform

namespace Veltrane {

/// Simulates a phone's notifications: shows each one at its scheduled time as a strip above the game, until
/// it is cancelled. Only works while the program runs.
class NotificationStrip {
public:
    NotificationStrip();
    ~NotificationStrip() { Hide(); }

private:
    void Follow();
    void Show(const Notification& notification);
    void Hide();

    Ref<SceneObject> shown;
    std::shared_ptr<int> round;  ///< replaced at each change, which cancels the earlier timers
    ScopedConnection changes;
};

}  // namespace Veltrane
