#pragma once

#include <string>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"

namespace platform {

/// What the device is to show its user at a time when the program may no longer run.
struct Notification {
    std::string channel, title, text, smallIcon;
    DateTime at;  ///< local time
};

/// The device's own notifications. They are kept here for whoever can show them.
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
    void CancelAll() {  ///< also those that are shown
        scheduled.clear();
        Changed.Raise();
    }

    const std::vector<Channel>& Channels() const { return channels; }
    const std::vector<Notification>& Scheduled() const { return scheduled; }
    Signal<> Changed;  ///< what is scheduled

private:
    std::vector<Channel> channels;
    std::vector<Notification> scheduled;
};

}  // namespace platform
