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

    Signal<const Data*> MessageReceived;  ///< none: it couldn't be read
    Signal<const std::string&> TokenReceived;

    virtual const Data& LastMessageData() const = 0;
    virtual void ClearMessages() = 0;
    virtual NullableString PushToken() const = 0;  ///< none until the server has given one
    virtual void FetchMessages() = 0;              ///< the one from which the program was opened
    virtual void ManualRegisterNotification() = 0;

    static void Describe(TypeBuilder<IFirebaseMessagingService>& type);
};

}  // namespace Veltrane::Firebase
