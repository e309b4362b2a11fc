#pragma once

#include <functional>

namespace Veltrane::Advertisements::Mediation {

/// Starts the mediation kit, once for the process: when the user has been asked for consent and the
/// attribution kit knows the device. From then on what the kit earns goes to
/// IAdvertisementsService::AdImpression.
class MediationUtils {
public:
    static constexpr const char* MediationName = "Medley";

    /// Calls when the kit is up, at once when it is. Never when it doesn't start, or the SDK ends before.
    static void EnsureMediationIsInitialized(std::function<void()> onInitialized = nullptr);
    /// Its earnings are told no more, until it has been started again.
    static void UnbindImpressionReadyEvent();
    static void Reset();  ///< as if the process began anew: for tests
};

}  // namespace Veltrane::Advertisements::Mediation
