#pragma once

#include <memory>
#include <mutex>
#include <optional>

#include "sdk/services/IAdvertisingIdService.h"
#include "sdk/services/consent/IConsentView.h"

namespace Veltrane::AdvertisingId {

/// Asks the device through its plug-in, whose answers come on a thread of their own.
class AndroidAdvertisingIdService : public CoreService,
                                    public IAdvertisingIdService,
                                    public std::enable_shared_from_this<AndroidAdvertisingIdService> {
public:
    static constexpr const char* NativeClassName = "com.veltrane.gaid.GoogleAdvertisingId";
    static constexpr const char* NativeListenerInterfaceName =
        "com.veltrane.gaid.hostproxy.HostProxyListener";

    Task<AdvertisingIdInfo> GetAdvertisingIdInfoAsync() override;
    Privacy::ConsentStatus GetCachedConsentStatus() const override;

    static void Describe(TypeBuilder<AndroidAdvertisingIdService>& type);

protected:
    void Initialize() override {}
    void Deinitialize() override {}

private:
    using Pending = std::optional<TaskSource<AdvertisingIdInfo>>;

    void FetchAdvertisingIdInfo();
    void OnAdvertisingIdInfoReceived(const AdvertisingIdInfo& info);
    Pending TakePending();

    mutable std::mutex mutex;
    Pending pending;                                     ///< while the device thinks
    std::optional<Privacy::ConsentStatus> cachedStatus;  ///< none before the first answer
};

}  // namespace Veltrane::AdvertisingId

namespace Veltrane::Privacy {

/// No screen: the device's own setting is the answer.
class AdvertisingIdentifierConsentView : public IConsentView {
public:
    ConsentType SupportedConsentTypes() const override { return ConsentType::AdvertisingIdentifier; }
    Task<ConsentViewResult> Show() override;
    Task<ConsentViewResult> ShowLegalConsentManagement() override;  ///< throws: there is none
};

}  // namespace Veltrane::Privacy
