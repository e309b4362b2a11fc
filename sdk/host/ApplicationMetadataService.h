#pragma once

#include <memory>
#include <string>

#include "sdk/core/CoreService.h"
#include "sdk/host/ApplicationMetadataConfigNode.h"

namespace Veltrane::Metadata {

/// Gives the application's identifier and the addresses of its legal pages.
class IApplicationMetadataService : public virtual ICoreService {
public:
    virtual std::string StoreApplicationIdentifier() const = 0;
    /// The addresses are for the device's language, if the configuration has some for it. With
    /// `shouldGetMobileView`, MobileViewUrlSuffix is added: it asks the site for its layout for phones.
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
