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

/// Tells a plug-in whether it may collect data, which depends on the user's decision on analytics. If the
/// decision is already known, Follow() calls `apply` at once and ignores later changes. Otherwise, `apply` is
/// called after the decision and after each later change.
class CollectionConsent {
public:
    void Follow(std::function<void(bool isGranted)> apply);

private:
    ScopedConnection changed;
};

}  // namespace Veltrane::Privacy
