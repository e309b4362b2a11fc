/*
 * Keeps one registration with the localization service across restarts of the SDK. Begin()
 * registers at once if the service is ready, and again after each successful initialization if the
 * service has dropped this observer meanwhile.
 */
#include "sdk/localization/LanguageFollower.h"

#include "sdk/core/Core.h"

namespace Veltrane::Localization {

ILocalizationService* LanguageFollower::ReadyService() {
    auto service = Core::Localization.Get();
    return service && service->IsInitialized() ? service : nullptr;
}

void LanguageFollower::Begin() {
    starts = Core::InitializationSucceeded.Add([this] {
        Register();
        changed();
    });
    Register();
}

void LanguageFollower::Register() {
    auto ready = ReadyService();
    // Begin() and the start signal may both get here, so an existing registration is kept.
    if (!ready || service) return;
    service = ready;
    service->RegisterILanguageChangeObserver(*this);
}

void LanguageFollower::End() {
    starts.Disconnect();
    if (service) service->UnregisterILanguageChangeObserver(*this);
}

}  // namespace Veltrane::Localization
