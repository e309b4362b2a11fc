#pragma once

#include <memory>

#include "platform/android/Android.h"
#include "platform/vendors/AttributionKit.h"
#include "platform/vendors/BillboardKit.h"
#include "platform/vendors/MediationKit.h"
#include "platform/vendors/SocialNetworkKit.h"
#include "sdk/log/Namespaces.h"
#include "sdk/vendors/Mood.h"

namespace Veltrane {

/// The vendors' kits, none of which runs here: something stands in for each. Made before the application,
/// which may still speak to them as it ends.
class Vendors {
public:
    Vendors();  ///< without a player: they answer at once, and show and bring nothing
    explicit Vendors(Mood mood);

private:
    std::unique_ptr<Android> android;
    std::unique_ptr<MediationKit> mediation;
    std::unique_ptr<AttributionKit> attribution;
    std::unique_ptr<SocialNetworkKit> socialNetwork;
    std::unique_ptr<BillboardKit> billboards;  ///< none without a player
};

}  // namespace Veltrane
