#pragma once

#include <functional>

#include "sdk/services/IConsentService.h"

namespace Veltrane::Privacy {

/// Whose consent the user gives on the consent vendor's screen, by the vendor's names for them.
namespace Templates {
inline constexpr const char* Analytics = "13eYwrtpI60W-T";  ///< crash reports and messages in the game, too
inline constexpr const char* PersonalisedAds = "UdkTsV-ntocnSu";
inline constexpr const char* SocialNetwork = "pft4DBR_p";
}  // namespace Templates

/// Unknown without a consent service. From any thread.
ConsentStatus StatusOf(const char* templateId);

/// Switches a plug-in's collection of data on or off once the user has decided. A decision that stands at the
/// start holds for the whole run.
class CollectionConsent {
public:
    void Follow(std::function<void(bool isGranted)> apply);

private:
    ScopedConnection changed;
};

}  // namespace Veltrane::Privacy
