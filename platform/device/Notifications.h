#pragma once

#include <string>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"

namespace platform {

/// A message that the device shows at a given time, even if the application no longer runs.
struct Notification {
    std::string channel, title, text, smallIcon;
    DateTime at;  ///< local time
};

/// Stores the scheduled notifications, but doesn't show them. The code that shows them has to listen to
/// Changed.
class Notifications : public Reachable<Notifications> {
public:
    struct Channel {
        std::string id, name, description;
    };

    void AddChannel(Channel channel) { channels.push_back(std::move(channel)); }
    void Schedule(Notification notification) {
        scheduled.push_back(std::move(notification));
        Changed.Raise();
    }
    void CancelAll() {  ///< also hides a notification that is already on display
        scheduled.clear();
        Changed.Raise();
    }

    const std::vector<Channel>& Channels() const { return channels; }
    const std::vector<Notification>& Scheduled() const { return scheduled; }
    Signal<> Changed;  ///< raised when Scheduled() has changed

private:
    std::vector<Channel> channels;
    std::vector<Notification> scheduled;
};

}  // namespace platform
