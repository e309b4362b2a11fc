#pragma once

#include <string>

#include "platform/core/OrderedMap.h"
#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Firebase {

/// Messages of the makers' campaigns, shown over the running game.
class IFirebaseInAppMessagingService : public virtual ICoreService {
public:
    using Data = OrderedMap<std::string, std::string>;

    // With the message's own data, or none and what was wrong with it.
    Signal<const Data*, const NullableString&> MessageReceived;
    Signal<const Data*, const NullableString&> MessageAfterClickReceived;

    virtual void TriggerEvent(const std::string& triggerEventName) = 0;
    virtual void SuppressMessages(bool value) = 0;
    virtual void CollectDataAutomatically(bool value) = 0;

    static void Describe(TypeBuilder<IFirebaseInAppMessagingService>& type);
};

}  // namespace Veltrane::Firebase
