#pragma once

#include "sdk/crosspromo/AdData.h"

namespace Veltrane::CrossPromo {

/// Completes the tracking links of an advertisement with data that only the device has.
class ITrackingEvents {
public:
    virtual ~ITrackingEvents() = default;
    virtual std::vector<std::string> ProcessUrls(const std::vector<std::string>& urls) const = 0;
    virtual void AddParameter(const std::string& key, const std::string& value) = 0;
    // The advertisement's tracking links, completed with the current data on each call.
    virtual std::vector<std::string> Clicks() const = 0;
    virtual std::vector<std::string> Impressions() const = 0;
};

/// Replaces macros like "{REGION}" in links that have a query, and appends the added parameters to all links.
class TrackingEvents : public ITrackingEvents {
public:
    using ReplaceMap = OrderedMap<std::string, std::string>;
    static constexpr const char* AssetIdParam = "af_ad_id";
    static constexpr const char* AssetUnitFormatParam = "af_ad";
    static constexpr const char* OsVersionKey = "{OS_VERSION}";

    explicit TrackingEvents(std::shared_ptr<const AdData> adData);
    /// Creates an object without an advertisement, which can only be used for ProcessUrls(). The parameters
    /// identify the file that was shown.
    TrackingEvents(const std::string& assetId, const std::string& originalName);

    std::vector<std::string> ProcessUrls(const std::vector<std::string>& urls) const override;
    void AddParameter(const std::string& key, const std::string& value) override;
    std::vector<std::string> Clicks() const override { return ProcessUrls(clickUrlsRaw); }
    std::vector<std::string> Impressions() const override { return ProcessUrls(impressionUrlsRaw); }
    std::string AdditionalAssetParams() const;  ///< "&key=value" for each parameter

protected:
    virtual ReplaceMap BuildReplaceMap() const;  ///< the value of each macro, not yet escaped

private:
    std::shared_ptr<const AdData> adData;
    std::vector<std::string> clickUrlsRaw, impressionUrlsRaw;
    OrderedMap<std::string, std::string> additionalAssetParams;
};

namespace Android {

/// Adds the macros for the advertising identifier and for the version of Android.
class TrackingEventsAndroid : public TrackingEvents {
public:
    static constexpr const char* GaidKey = "{GAID}";
    using TrackingEvents::TrackingEvents;

protected:
    ReplaceMap BuildReplaceMap() const override;
};

}  // namespace Android

}  // namespace Veltrane::CrossPromo
