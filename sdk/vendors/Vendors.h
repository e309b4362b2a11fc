#pragma once

#include <memory>

#include "platform/android/Android.h"
#include "platform/vendors/AttributionKit.h"
#include "platform/vendors/BillboardKit.h"
#include "platform/vendors/MediationKit.h"
#include "platform/vendors/SocialNetworkKit.h"
#include "sdk/log/Namespaces.h"
#include "sdk/vendors/VendorBehaviour.h"

namespace Veltrane {

/// Creates a replacement for each vendor's library, because the real ones only run on phones. Create it
/// before the App, which may use the libraries until it is destroyed.
class Vendors {
public:
    /// For runs without a player: consent is given at once, and no advertisements are shown.
    Vendors();
    explicit Vendors(VendorBehaviour behaviour);

private:
    std::unique_ptr<Android> android;
    std::unique_ptr<MediationKit> mediation;
    std::unique_ptr<AttributionKit> attribution;
    std::unique_ptr<SocialNetworkKit> socialNetwork;
    std::unique_ptr<BillboardKit> billboards;  ///< null for runs without a player
};

}  // namespace Veltrane
