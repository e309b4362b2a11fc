#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "sdk/services/IConsentService.h"
#include "sdk/services/consent/ConsentConfigNode.h"
#include "sdk/services/consent/IConsentView.h"

namespace Veltrane::Privacy {

/// Asks for consent with the screens that are named in the configuration. It doesn't store the decisions: the
/// consent platform and the device store them, and are asked again at each start.
class ConsentService : public CoreService,
                       public IConsentService,
                       public std::enable_shared_from_this<ConsentService> {
public:
    std::vector<Consent> GetConsents(ConsentType consentType) const override;
    ConsentStatus GetConsentStatus(const std::string& serviceId) const override;
    bool DidAskForConsent(ConsentType consentType) const override;
    Task<ConsentViewResult> AskForConsentAsync(ConsentType consentType) override;
    Task<ConsentViewResult> OpenConsentManagementAsync() override;

    static void Describe(TypeBuilder<ConsentService>& type);

protected:
    void Initialize() override;
    void Deinitialize() override;

private:
    struct ConsentViewInfo {
        const Type* consentViewType;
        ConsentType consentType;  ///< all types that the configuration assigns to the view
        std::shared_ptr<IConsentView> CreateInstance() const;
    };

    void CreateViewsInfos();
    Task<> AskForConsentAutomatically();
    ConsentViewResult Refuse(const std::string& error);
    void ApplyConsentChange(const std::vector<Consent>& changed);

    std::shared_ptr<Configuration::ConsentConfigNode> configNode;
    std::vector<ConsentViewInfo> consentViewInfos;  ///< the screens in the order in which they are shown
    ConsentType supportedConsentTypes = ConsentType::None;
    ConsentType didAskForConsent = ConsentType::None;

    mutable std::mutex mutex;  ///< protects `consents`: vendors' libraries read them on their threads
    OrderedMap<std::string, Consent> consents;
};

}  // namespace Veltrane::Privacy
