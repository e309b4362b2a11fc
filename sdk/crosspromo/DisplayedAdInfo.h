#pragma once

#include <set>

#include "sdk/crosspromo/TrackingEvents.h"

namespace Veltrane::CrossPromo {

/// Data of a shown advertisement that is needed to handle its clicks and impressions, see IClickTarget.
class IAdInfo {
public:
    virtual ~IAdInfo() = default;
    /// Package names of the apps that were clicked, for an advertisement that promotes several.
    virtual std::set<std::string>& AlreadyClickedSplit() = 0;
    virtual bool IsInstalled() const = 0;
    virtual void SetIsInstalled(bool value) = 0;
    virtual const std::string& WebUrl() const = 0;
    virtual const std::string& StoreUrl() const = 0;
    virtual std::vector<std::string> Clicks() const = 0;       ///< tracking links for a click
    virtual std::vector<std::string> Impressions() const = 0;  ///< tracking links for an impression
    virtual bool AlreadyClicked() const = 0;
    virtual void SetAlreadyClicked(bool value) = 0;
    virtual ITrackingEvents* TrackingEvents() const = 0;  ///< may be null
    virtual const std::string& PlacementIdentifier() const = 0;
    virtual const std::string& AppStoreId() const = 0;
    virtual const std::string& SchemaUri() const = 0;
    virtual void SetSchemaUri(std::string value) = 0;
    virtual bool AlreadyImpressed() const = 0;
    virtual void SetAlreadyImpressed(bool value) = 0;
    virtual const std::string& PromotedAppId() const = 0;
    virtual const std::string& BundleId() const = 0;
    virtual const std::string& VendorBundleId() const = 0;
    virtual const std::string& UtmSource() const = 0;
    virtual const std::string& AppStoreProductPageId() const = 0;
    virtual const std::string& DirectClickLink() const = 0;
};

/// Data of an advertisement that is shown or about to be shown. Each copy has its own flags, for example
/// `alreadyClicked`, but all copies share `alreadyClickedSplit`, `trackingEvents` and `adData`.
class DisplayedAdInfo : public IAdInfo, public ClickDestination {
public:
    /// AdData::CurrentContent() must not be null.
    static DisplayedAdInfo FromAdData(AdDataPtr adData, std::string placement);
    static std::shared_ptr<ITrackingEvents> GetPlatformTrackingEventsInstance(AdDataPtr adData);

    std::string placementIdentifier;
    std::string creationId;
    std::string promotedAppId, promotedAppName;
    std::vector<std::string> clickTrackingUrls, impressionTrackingUrls;  ///< used if trackingEvents is null
    std::shared_ptr<ITrackingEvents> trackingEvents;
    std::string promotedMediaType;
    bool alreadyClicked = false, alreadyImpressed = false;
    std::shared_ptr<std::set<std::string>> alreadyClickedSplit = std::make_shared<std::set<std::string>>();
    std::string additionalAssetParams;
    std::string schemaUri;
    bool isInstalled = false;
    bool isSplitAd = false, isMoreGames = false;
    AdDataPtr adData;

    std::string ToString() const;  ///< for the log

    std::set<std::string>& AlreadyClickedSplit() override { return *alreadyClickedSplit; }
    bool IsInstalled() const override { return isInstalled; }
    void SetIsInstalled(bool value) override { isInstalled = value; }
    const std::string& WebUrl() const override { return webUrl; }
    const std::string& StoreUrl() const override { return storeUrl; }
    std::vector<std::string> Clicks() const override;
    std::vector<std::string> Impressions() const override;
    bool AlreadyClicked() const override { return alreadyClicked; }
    void SetAlreadyClicked(bool value) override { alreadyClicked = value; }
    ITrackingEvents* TrackingEvents() const override { return trackingEvents.get(); }
    const std::string& PlacementIdentifier() const override { return placementIdentifier; }
    const std::string& AppStoreId() const override { return appStoreId; }
    const std::string& SchemaUri() const override { return schemaUri; }
    void SetSchemaUri(std::string value) override { schemaUri = std::move(value); }
    bool AlreadyImpressed() const override { return alreadyImpressed; }
    void SetAlreadyImpressed(bool value) override { alreadyImpressed = value; }
    const std::string& PromotedAppId() const override { return promotedAppId; }
    const std::string& BundleId() const override { return bundleId; }
    const std::string& VendorBundleId() const override { return vendorBundleId; }
    const std::string& UtmSource() const override { return utmSource; }
    const std::string& AppStoreProductPageId() const override { return appStoreProductPageId; }
    const std::string& DirectClickLink() const override { return directClickLink; }
};

}  // namespace Veltrane::CrossPromo
