#pragma once

#include <string>

#include "platform/core/OrderedMap.h"
#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Firebase {

/// Notifications that a server pushes to the device.
class IFirebaseMessagingService : public virtual ICoreService {
public:
    using Data = OrderedMap<std::string, std::string>;

    Signal<const Data*> MessageReceived;  ///< null if the message couldn't be read
    Signal<const std::string&> TokenReceived;

    virtual const Data& LastMessageData() const = 0;
    virtual void ClearMessages() = 0;
    virtual NullableString PushToken() const = 0;  ///< null until the server has sent it
    virtual void FetchMessages() = 0;              ///< reads the notification that opened the game
    virtual void ManualRegisterNotification() = 0;

    static void Describe(TypeBuilder<IFirebaseMessagingService>& type);
};

}  // namespace Veltrane::Firebase
