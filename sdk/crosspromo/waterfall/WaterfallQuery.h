#pragma once

#include "sdk/crosspromo/waterfall/QueueRecords.h"

namespace Veltrane::CrossPromo::WaterfallSource {

/// Creates a query with the data about the game and the device that all queries contain.
CrossPromoWaterfallQuery MakeQuery(const std::string& appId, const std::string& advertisingId);

}  // namespace Veltrane::CrossPromo::WaterfallSource
