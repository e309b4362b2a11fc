#pragma once

#include "sdk/crosspromo/waterfall/QueueRecords.h"

namespace Veltrane::CrossPromo::WaterfallSource {

/// What every query tells of the game and the device.
CrossPromoWaterfallQuery MakeQuery(const std::string& appId, const std::string& advertisingId);

}  // namespace Veltrane::CrossPromo::WaterfallSource
