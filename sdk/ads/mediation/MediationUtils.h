#pragma once

#include <functional>

namespace Veltrane::Advertisements::Mediation {

/// Starts the mediation library, once in the life of the process. It waits until the user was asked for
/// consent and the attribution service has started. From then on, IAdvertisementsService::AdImpression is
/// raised for each paid impression.
class MediationUtils {
public:
    static constexpr const char* MediationName = "Medley";

    /// Starts the library if needed. Calls `onInitialized` when it is running, at once if it already is. It
    /// is never called if the library doesn't start, or if the SDK stops before the library runs.
    static void EnsureMediationIsInitialized(std::function<void()> onInitialized = nullptr);
    static bool IsInitialized();  ///< whether the library is running
    /// Stops the reports of paid impressions. The next EnsureMediationIsInitialized() starts the library
    /// again, and with it the reports.
    static void UnbindImpressionReadyEvent();
    static void Reset();  ///< restores the state at the start of the process; for tests
};

}  // namespace Veltrane::Advertisements::Mediation
