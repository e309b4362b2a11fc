#pragma once

#include "sdk/crosspromo/waterfall/QueueRecords.h"

namespace Veltrane::CrossPromo::WaterfallSource {

inline constexpr const char* LogPreamble = "[CPWaterfallSource]";
inline constexpr const char* DefaultUtm = "quillfen_crosspromo";

/// Which answer an item came in.
struct ItemOrigin {
    AdUnit adUnit;
    std::string campaignId;
    std::string queueName;
    std::string bannerHtmlContainer;  ///< the page for banners and icons
};

/// What the unit can show of the item on this device; none, and logged, when that is nothing.
std::optional<WaterfallEntry> ConvertToWaterfallEntry(const QueueItem& item, const ItemOrigin& origin);

}  // namespace Veltrane::CrossPromo::WaterfallSource
