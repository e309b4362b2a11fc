#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "sdk/config/ConfigNode.h"
#include "sdk/services/IAdvertisingIdService.h"
#include "sdk/services/consent/IConsentView.h"

namespace Veltrane::AdvertisingId {

/// Gets the advertising identifier from an Android plug-in, which answers on its own thread.
class AndroidAdvertisingIdService : public CoreService,
                                    public IAdvertisingIdService,
                                    public std::enable_shared_from_this<AndroidAdvertisingIdService> {
public:
    static constexpr const char* NativeClassName = "com.veltrane.gaid.GoogleAdvertisingId";
    static constexpr const char* NativeListenerInterfaceName =
        "com.veltrane.gaid.hostproxy.HostProxyListener";

    Task<AdvertisingIdInfo> GetAdvertisingIdInfoAsync() override;
    Privacy::ConsentStatus GetCachedConsentStatus() const override;

protected:
    void Initialize() override {}
    void Deinitialize() override {}

private:
    using Pending = std::optional<TaskSource<AdvertisingIdInfo>>;

    void FetchAdvertisingIdInfo();
    void OnAdvertisingIdInfoReceived(const AdvertisingIdInfo& info);
    Pending TakePending();

    mutable std::mutex mutex;
    Pending pending;                                     ///< the running request
    std::optional<Privacy::ConsentStatus> cachedStatus;  ///< empty before the first answer
};

namespace Configuration {

/// Settings of the advertising identifier, which the plug-in reads. The editor has no device to ask, and uses
/// them instead of a device's answer.
class AdvertisingIdConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "advertising_id";
    std::string_view Key() const override { return ConfigKey; }

    bool maskAdvertisingIdConsentValueWhenNotRequired = true;
    Privacy::ConsentStatus editorAdvertisingIdConsentStatus = Privacy::ConsentStatus::Granted;
    std::string editorAdvertisingId = MakeUpId();

    static void Describe(TypeBuilder<AdvertisingIdConfigNode>& type);

private:
    static std::string MakeUpId();  ///< a random identifier in the devices' format
};

}  // namespace Configuration

}  // namespace Veltrane::AdvertisingId

namespace Veltrane::Privacy {

/// Answers with the device's setting, without showing a screen.
class AdvertisingIdentifierConsentView : public IConsentView {
public:
    ConsentType SupportedConsentTypes() const override { return ConsentType::AdvertisingIdentifier; }
    Task<ConsentViewResult> Show() override;
    Task<ConsentViewResult> ShowLegalConsentManagement() override;  ///< throws NotSupportedError
};

}  // namespace Veltrane::Privacy
