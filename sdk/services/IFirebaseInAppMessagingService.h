#pragma once

#include <string>

#include "platform/core/OrderedMap.h"
#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Firebase {

/// Messages of marketing campaigns, which are shown above the running game.
class IFirebaseInAppMessagingService : public virtual ICoreService {
public:
    using Data = OrderedMap<std::string, std::string>;

    // The arguments are the message's custom data and an error. If the data can't be read, it is null and the
    // error is set.
    Signal<const Data*, const NullableString&> MessageReceived;
    Signal<const Data*, const NullableString&> MessageAfterClickReceived;

    virtual void TriggerEvent(const std::string& triggerEventName) = 0;
    virtual void SuppressMessages(bool value) = 0;
    virtual void CollectDataAutomatically(bool value) = 0;

    static void Describe(TypeBuilder<IFirebaseInAppMessagingService>& type);
};

}  // namespace Veltrane::Firebase
