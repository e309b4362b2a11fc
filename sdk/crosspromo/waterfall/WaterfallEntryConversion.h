#pragma once

#include "sdk/crosspromo/waterfall/QueueRecords.h"

namespace Veltrane::CrossPromo::WaterfallSource {

inline constexpr const char* LogPreamble = "[CPWaterfallSource]";
inline constexpr const char* DefaultUtm = "quillfen_crosspromo";

/// What ConvertToWaterfallEntry() has to know about the server's answer that contains the item.
struct ItemOrigin {
    AdUnit adUnit;
    std::string campaignId;
    std::string queueName;
    std::string bannerHtmlContainer;  ///< address of the page for banners and icons
};

/// Converts an item of the server's answer into a campaign, with the creatives that its ad unit can show on
/// this device. If the item is invalid or has no such creatives, logs that and returns std::nullopt.
std::optional<WaterfallEntry> ConvertToWaterfallEntry(const QueueItem& item, const ItemOrigin& origin);

}  // namespace Veltrane::CrossPromo::WaterfallSource
