#pragma once

#include <functional>

#include "sdk/services/IConsentService.h"

namespace Veltrane::Privacy {

/// The consent platform's ids of the vendors' services, for StatusOf().
namespace Templates {
/// For analytics, crash reports and in-app messages.
inline constexpr const char* Analytics = "13eYwrtpI60W-T";
inline constexpr const char* PersonalisedAds = "UdkTsV-ntocnSu";
inline constexpr const char* SocialNetwork = "pft4DBR_p";
}  // namespace Templates

/// The user's decision on a vendor's service; Unknown if there is no consent service. Any thread may call
/// this.
ConsentStatus StatusOf(const char* templateId);

/// Turns a plug-in's collection of data on or off: Follow() passes the user's decision on analytics to
/// `apply`, at once or when the user has decided. If the decision was already known at the call, later
/// changes are ignored.
class CollectionConsent {
public:
    void Follow(std::function<void(bool isGranted)> apply);

private:
    ScopedConnection changed;
};

}  // namespace Veltrane::Privacy
