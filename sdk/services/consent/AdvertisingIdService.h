#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "sdk/config/ConfigNode.h"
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

namespace Configuration {

/// For the plug-in and for editors, which have no device to ask.
class AdvertisingIdConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "advertising_id";
    std::string_view Key() const override { return ConfigKey; }

    bool maskAdvertisingIdConsentValueWhenNotRequired = true;
    Privacy::ConsentStatus editorAdvertisingIdConsentStatus = Privacy::ConsentStatus::Granted;
    std::string editorAdvertisingId = MakeUpId();

    static void Describe(TypeBuilder<AdvertisingIdConfigNode>& type);

private:
    static std::string MakeUpId();  ///< as devices have them: 36 characters
};

}  // namespace Configuration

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
