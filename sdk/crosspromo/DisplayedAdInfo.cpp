/*
 * Builds the data record that travels with a shown advertisement, and describes it for the log.
 * FromAdData() copies the values of a campaign at that moment and keeps the campaign itself, along
 * with an object for its tracking events. Clicks() and Impressions() prefer that object to the
 * copied link lists.
 */
#include "sdk/crosspromo/DisplayedAdInfo.h"

#include "platform/core/Text.h"

namespace Veltrane::CrossPromo {

std::shared_ptr<ITrackingEvents> DisplayedAdInfo::GetPlatformTrackingEventsInstance(AdDataPtr adData) {
    return std::make_shared<Android::TrackingEventsAndroid>(std::move(adData));
}

DisplayedAdInfo DisplayedAdInfo::FromAdData(AdDataPtr adData, std::string placement) {
    DisplayedAdInfo info;
    // Assigns just the ClickDestination part of the campaign, which brings in fields like
    // `storeUrl` and `webUrl` together. `adData` must not be null.
    static_cast<ClickDestination&>(info) = *adData;
    info.placementIdentifier = std::move(placement);
    info.creationId = adData->creationId;
    info.promotedAppId = adData->internalIdentifier;
    info.promotedAppName = adData->name;
    info.clickTrackingUrls = adData->ClickUrls();
    info.impressionTrackingUrls = adData->ImpressionUrls();
    // Passes a copy of the pointer, since the lines below still read `adData`.
    info.trackingEvents = GetPlatformTrackingEventsInstance(adData);
    info.promotedMediaType = adData->mediaType;
    info.additionalAssetParams = adData->AdditionalAssetParams();
    info.isSplitAd = adData->IsSplit();
    info.isMoreGames = adData->IsMoreGames();
    // The move has to come last: it leaves `adData` null, and the lines above dereference it.
    info.adData = std::move(adData);
    return info;
}

std::vector<std::string> DisplayedAdInfo::Clicks() const {
    // Once `trackingEvents` is set, as FromAdData() does, changes to `clickTrackingUrls` have no
    // effect on the result.
    return trackingEvents ? trackingEvents->Clicks() : clickTrackingUrls;
}
std::vector<std::string> DisplayedAdInfo::Impressions() const {
    return trackingEvents ? trackingEvents->Impressions() : impressionTrackingUrls;
}

std::string DisplayedAdInfo::ToString() const {
    std::string text;
    auto tell = [&](const char* name, const auto& value) { text += Format("{0}: {1}, ", name, value); };
    auto tellAll = [&](const char* name, const auto& values) {
        text += std::string(name) + " [ ";
        // The exchange returns the old separator and stores the comma for the next round. The
        // values "a" and "b" give "clickTrackingUrls [ a, b], ".
        for (auto separator = ""; auto& value : values) text += std::exchange(separator, ", ") + value;
        text += "], ";
    };
    tell("placementIdentifier", placementIdentifier);
    tell("creationId", creationId);
    tell("promotedAppId", promotedAppId);
    tell("promotedAppName", promotedAppName);
    // Prints the stored lists, which may differ from what Clicks() and Impressions() return.
    tellAll("clickTrackingUrls", clickTrackingUrls);
    tellAll("impressionTrackingUrls", impressionTrackingUrls);
    tell("trackingEvents", trackingEvents ? "TrackingEvents" : "(null)");
    tell("DirectClickLink", directClickLink);
    tell("promotedMediaType", promotedMediaType);
    tell("appStoreProductPageId", appStoreProductPageId);
    tell("alternativeClickUrl", alternativeClickUrl);
    tell("bundleId", bundleId);
    tell("vendorBundleId", vendorBundleId);
    tell("appStoreId", appStoreId);
    tell("useDefaultPage", useDefaultPage);
    tell("storeUrl", storeUrl);
    tell("webUrl", webUrl);
    tell("utmSource", utmSource);
    tell("alreadyClicked", alreadyClicked);
    tell("alreadyImpressed", alreadyImpressed);
    // Dereferenced without a check, so whoever replaces this set must not make it null.
    tellAll("alreadyClickedSplit", *alreadyClickedSplit);
    tell("additionalAssetParams", additionalAssetParams);
    tell("schemaUri", schemaUri);
    tell("isInstalled", isInstalled);
    tell("isSplitAd", isSplitAd);
    tell("isMoreGames", isMoreGames);
    // The name is enough to recognize the campaign, and a record without one can be logged too.
    tell("adData", adData ? adData->name : "(null)");
    return text;
}

}  // namespace Veltrane::CrossPromo
