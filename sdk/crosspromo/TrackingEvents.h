#pragma once

#include "sdk/crosspromo/AdData.h"

namespace Veltrane::CrossPromo {

/// Completes an advertisement's tracking links on the device.
class ITrackingEvents {
public:
    virtual ~ITrackingEvents() = default;
    virtual std::vector<std::string> ProcessUrls(const std::vector<std::string>& urls) const = 0;
    virtual void AddParameter(const std::string& key, const std::string& value) = 0;
    virtual std::vector<std::string> Clicks() const = 0;  ///< made anew each time, like the next
    virtual std::vector<std::string> Impressions() const = 0;
};

/// Macros like "{REGION}" in a link's query become what they stand for; parameters follow the link.
class TrackingEvents : public ITrackingEvents {
public:
    using ReplaceMap = OrderedMap<std::string, std::string>;
    static constexpr const char* AssetIdParam = "af_ad_id";
    static constexpr const char* AssetUnitFormatParam = "af_ad";
    static constexpr const char* OsVersionKey = "{OS_VERSION}";

    explicit TrackingEvents(std::shared_ptr<const AdData> adData);
    /// Only for links that others give, with the parameters of a file.
    TrackingEvents(const std::string& assetId, const std::string& originalName);

    std::vector<std::string> ProcessUrls(const std::vector<std::string>& urls) const override;
    void AddParameter(const std::string& key, const std::string& value) override;
    std::vector<std::string> Clicks() const override { return ProcessUrls(clickUrlsRaw); }
    std::vector<std::string> Impressions() const override { return ProcessUrls(impressionUrlsRaw); }
    std::string AdditionalAssetParams() const;  ///< "&key=value" for each parameter

protected:
    virtual ReplaceMap BuildReplaceMap() const;  ///< from a macro to its value, not escaped

private:
    std::shared_ptr<const AdData> adData;
    std::vector<std::string> clickUrlsRaw, impressionUrlsRaw;
    OrderedMap<std::string, std::string> additionalAssetParams;
};

namespace Android {

/// Adds what only Android tells.
class TrackingEventsAndroid : public TrackingEvents {
public:
    static constexpr const char* GaidKey = "{GAID}";
    using TrackingEvents::TrackingEvents;

protected:
    ReplaceMap BuildReplaceMap() const override;
};

}  // namespace Android

}  // namespace Veltrane::CrossPromo
