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

/// Stands in for a phone's notifications: a strip over the picture, from the time for which one was scheduled
/// until it is cancelled. One that comes after the program's end is seen by nobody.
class NotificationStrip {
public:
    NotificationStrip();
    ~NotificationStrip() { Hide(); }

private:
    void Follow();
    void Show(const Notification& notification);
    void Hide();

    Ref<SceneObject> shown;
    std::shared_ptr<int> round;  ///< what was scheduled before the last change is shown no more
    ScopedConnection changes;
};

}  // namespace Veltrane
