#pragma once

#include "sdk/services/IConsentService.h"

namespace Veltrane::AdvertisingId {

struct AdvertisingIdInfo {
    bool IsSupported = false;  ///< the device has answered
    std::string Id;
    Privacy::ConsentStatus ConsentStatus = Privacy::ConsentStatus::Unknown;  ///< denied: tracking is limited
    NullableString ErrorMessage;
};

/// The identifier by which advertisers know the device, and whether they may.
class IAdvertisingIdService : public virtual ICoreService {
public:
    Signal<Privacy::ConsentStatus> ConsentStatusChanged;  ///< on the thread of the device's answer

    /// Asks the device each time; who asks while it thinks gets the same answer.
    virtual Task<AdvertisingIdInfo> GetAdvertisingIdInfoAsync() = 0;
    virtual Privacy::ConsentStatus GetCachedConsentStatus() const = 0;  ///< from any thread

    static void Describe(TypeBuilder<IAdvertisingIdService>& type);
};

}  // namespace Veltrane::AdvertisingId
