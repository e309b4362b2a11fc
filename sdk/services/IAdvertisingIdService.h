#pragma once

#include "sdk/services/IConsentService.h"

namespace Veltrane::AdvertisingId {

struct AdvertisingIdInfo {
    bool IsSupported = false;  ///< true once the device has answered, even with an error
    std::string Id;
    /// Denied if the user limits ad tracking.
    Privacy::ConsentStatus ConsentStatus = Privacy::ConsentStatus::Unknown;
    NullableString ErrorMessage;
};

/// Gets the device's advertising identifier, and whether the user allows advertisers to use it.
class IAdvertisingIdService : public virtual ICoreService {
public:
    /// Raised on the thread that delivers the device's answer, not on the main thread.
    Signal<Privacy::ConsentStatus> ConsentStatusChanged;

    /// Asks the device each time. Calls during a running request get the result of this request.
    virtual Task<AdvertisingIdInfo> GetAdvertisingIdInfoAsync() = 0;
    /// The status in the device's last answer. Any thread may call this.
    virtual Privacy::ConsentStatus GetCachedConsentStatus() const = 0;

    static void Describe(TypeBuilder<IAdvertisingIdService>& type);
};

}  // namespace Veltrane::AdvertisingId
