/*
 * Looks up the user's decision on a vendor's service and passes the one on analytics to a plug-in,
 * at once or when the consent changes.
 */
#include "sdk/services/consent/VendorConsent.h"

#include "sdk/core/Core.h"

namespace Veltrane::Privacy {

ConsentStatus StatusOf(const char* templateId) {
    auto consent = Core::ShareService<IConsentService>();
    return consent ? consent->GetConsentStatus(templateId) : ConsentStatus::Unknown;
}

void CollectionConsent::Follow(std::function<void(bool isGranted)> apply) {
    auto isDecided = [apply = std::move(apply)] {
        auto status = StatusOf(Templates::Analytics);
        if (status != ConsentStatus::Granted && status != ConsentStatus::Denied) return false;
        apply(status == ConsentStatus::Granted);
        return true;
    };
    auto consent = Core::GetService<IConsentService>();
    // Without a consent service the status stays Unknown, so `apply` is never called.
    if (isDecided() || !consent) return;
    changed = consent->ConsentChanged.Add([isDecided](ConsentType type) {
        if (Contains(type, ConsentType::Legal)) isDecided();
    });
}

}  // namespace Veltrane::Privacy
