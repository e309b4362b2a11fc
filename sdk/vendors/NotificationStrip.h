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
    std::shared_ptr<int> round;  ///< timers hold a weak_ptr to it; replacing it cancels them
    ScopedConnection changes;
};

}  // namespace Veltrane
