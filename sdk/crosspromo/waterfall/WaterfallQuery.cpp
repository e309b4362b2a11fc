/*
 * Collects the common part of a query from the current state of the screen, the device and the
 * system's region, so a query describes the moment at which it was made.
 */
#include "sdk/crosspromo/waterfall/WaterfallQuery.h"

#include "platform/device/Device.h"
#include "platform/device/Screen.h"
#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSourceUtils.h"
#include "sdk/host/SystemLocaleProvider.h"

namespace Veltrane::CrossPromo::WaterfallSource {

CrossPromoWaterfallQuery MakeQuery(const std::string& appId, const std::string& advertisingId) {
    CrossPromoWaterfallQuery query;
    query.productId = appId;
    // The advertising ID goes into both members, so that the caller needn't distinguish platforms.
    query.idfa = query.gaid = advertisingId;
    // Country and region both get the system's region.
    query.userCountry = query.userRegion = Metadata::SystemLocaleProvider::RegionInfo();
    query.resolution = {Screen::Current().Width(), Screen::Current().Height()};
    query.osType = CrossPromoWaterfallSourceUtils::GetPlatformID();
    query.supportedClickTargets = CrossPromoWaterfallSourceUtils::GetSupportedClickTargets();
    query.deviceModel = Device::Current().facts.model;
    return query;
}

}  // namespace Veltrane::CrossPromo::WaterfallSource
