#pragma once

#include <memory>
#include <string>

#include "sdk/core/CoreService.h"
#include "sdk/host/ApplicationMetadataConfigNode.h"

namespace Veltrane::Metadata {

/// What other modules ask about the application itself.
class IApplicationMetadataService : public virtual ICoreService {
public:
    virtual std::string StoreApplicationIdentifier() const = 0;
    /// For the device's language. An address for mobile view asks its site for that layout.
    virtual std::string GetPrivacyPolicyUrl(bool shouldGetMobileView = false) const = 0;
    virtual std::string GetTermsOfServiceUrl(bool shouldGetMobileView = false) const = 0;

    static void Describe(TypeBuilder<IApplicationMetadataService>& type);
};

class ApplicationMetadataService : public CoreService, public IApplicationMetadataService {
public:
    static constexpr const char* MobileViewUrlSuffix = "?layout=mobile";

    std::string StoreApplicationIdentifier() const override { return applicationIdentifier; }
    std::string GetPrivacyPolicyUrl(bool shouldGetMobileView) const override;
    std::string GetTermsOfServiceUrl(bool shouldGetMobileView) const override;

    static void Describe(TypeBuilder<ApplicationMetadataService>& type);

protected:
    void Initialize() override;
    void Deinitialize() override {}

private:
    const Configuration::LocalizedPrivacyPolicyUrls* FindLocalizedUrls() const;

    std::shared_ptr<Configuration::ApplicationMetadataConfigNode> configNode =
        std::make_shared<Configuration::ApplicationMetadataConfigNode>();
    std::string applicationIdentifier;
};

}  // namespace Veltrane::Metadata
