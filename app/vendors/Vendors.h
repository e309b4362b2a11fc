#pragma once

#include <memory>

#include "app/vendors/Mood.h"
#include "platform/android/Android.h"
#include "platform/vendors/AttributionKit.h"
#include "platform/vendors/BillboardKit.h"
#include "platform/vendors/MediationKit.h"
#include "platform/vendors/SocialNetworkKit.h"

/// The vendors' kits, none of which runs here: something stands in for each. Made before the application,
/// which may still speak to them as it ends.
class Vendors {
public:
    Vendors();  ///< without a player: they answer at once, and show and bring nothing
    explicit Vendors(Mood mood);

private:
    std::unique_ptr<platform::Android> android;
    std::unique_ptr<platform::MediationKit> mediation;
    std::unique_ptr<platform::AttributionKit> attribution;
    std::unique_ptr<platform::SocialNetworkKit> socialNetwork;
    std::unique_ptr<platform::BillboardKit> billboards;  ///< none without a player
};
