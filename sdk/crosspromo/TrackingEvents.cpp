#include "sdk/crosspromo/TrackingEvents.h"

#include "platform/device/Device.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/host/ApplicationMetadataService.h"
#include "sdk/host/SystemLocaleProvider.h"
#include "sdk/web/UrlEncodedPayload.h"

namespace Veltrane::CrossPromo {
namespace {

void ReplaceAll(std::string& text, std::string_view what, std::string_view by) {
    for (auto at = text.find(what); at != std::string::npos; at = text.find(what, at + by.size())) {
        text.replace(at, what.size(), by);
    }
}

}  // namespace

TrackingEvents::TrackingEvents(std::shared_ptr<const AdData> ad)
    : adData(std::move(ad)),
      clickUrlsRaw(adData->clickUrlsRaw),
      impressionUrlsRaw(adData->impressionUrlsRaw) {
    auto content = adData->CurrentContent();
    auto video = content ? content->VideoAsset() : nullptr;
    if (!video) return;
    AddParameter(AssetIdParam, video->AssetInfo ? video->AssetInfo->assetId : "");
    AddParameter(AssetUnitFormatParam, video->AssetInfo ? video->AssetInfo->originalName : "");
}

TrackingEvents::TrackingEvents(const std::string& assetId, const std::string& originalName)
    : adData(std::make_shared<AdData>()) {
    AddParameter(AssetIdParam, assetId);
    AddParameter(AssetUnitFormatParam, originalName);
}

void TrackingEvents::AddParameter(const std::string& key, const std::string& value) {
    additionalAssetParams[key] = value;
}

std::string TrackingEvents::AdditionalAssetParams() const {
    std::string text;
    for (auto [key, value] : additionalAssetParams) {
        text += "&" + Web::EscapeDataString(key) + "=" + Web::EscapeDataString(value);
    }
    return text;
}

std::vector<std::string> TrackingEvents::ProcessUrls(const std::vector<std::string>& urls) const {
    std::vector<std::string> processed;
    auto parameters = AdditionalAssetParams();
    auto values = BuildReplaceMap();
    for (auto url : urls) {
        if (url.empty()) continue;
        if (url.find('?') == std::string::npos) {
            url += "?";
        } else {
            for (auto [macro, value] : values) ReplaceAll(url, macro, Web::EscapeDataString(value));
        }
        processed.push_back(url + parameters);
    }
    return processed;
}

TrackingEvents::ReplaceMap TrackingEvents::BuildReplaceMap() const {
    auto metadata = Core::GetService<Metadata::IApplicationMetadataService>();
    return {{"{SOURCE_APP_ID}", metadata ? metadata->StoreApplicationIdentifier() : ""},
            {"{CAMPAIGN_ID}", adData->campaignId},
            {"{CREATIVE_ID}", adData->creativeId},
            {"{DEVICE_MODEL}", Device::Current().facts.model},
            {"{REGION}", Metadata::SystemLocaleProvider::RegionInfo()},
            {"{CREATIVE_NAME}", adData->creativeName}};
}

TrackingEvents::ReplaceMap Android::TrackingEventsAndroid::BuildReplaceMap() const {
    auto values = TrackingEvents::BuildReplaceMap();
    values[GaidKey] = CrossPromoService::Exists() ? CrossPromoService::Current().CachedAdvertisingId() : "";
    values[OsVersionKey] = Device::Current().facts.system;
    return values;
}

}  // namespace Veltrane::CrossPromo
