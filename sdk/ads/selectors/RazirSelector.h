#pragma once

#include "sdk/ads/selectors/RazirFirebaseConfigurationImporter.h"
#include "sdk/ads/selectors/SelectorFor.h"

namespace Veltrane::Advertisements::Selectors {

/// Chooses between paid advertisements (from mediation) and those for our own games (cross-promotion).
/// Cross-promotion comes first after a set number of paid impressions. Otherwise it replaces paid
/// advertisements that can't be loaded, have reached their limit or would earn too little. Select() works in
/// these steps, unless cross-promotion is switched off:
///
///     1. Decide which kind comes first, and start loading it.
///     2. Wait for remote settings.
///     3. If the first kind is paid but would earn too little: choose cross-promotion, if it loads.
///     4. If `immediate` is set: choose the kind that is ready now, if any.
///     5. Load the first kind, then the other one, until one is ready or retryCount is reached.
class RazirChoice : public Choice {
public:
    explicit RazirChoice(const Type& unit);
    Task<IAdProvider*> Select(AdProviders providers, std::string placement, bool immediate,
                              CancellationToken token) override;
    void OnFinished(const IAdResult& result) override;

private:
    /// Both kinds of providers in the order in which they are tried.
    struct Order {
        AdProvider selected, fallback;
        bool isCrossPromoFirst = false;
        bool isCrossPromoAllowed = true;  ///< crossPromoMaxNumber is not reached yet
        /// Cross-promotion never comes first, it only replaces paid advertisements.
        bool isNoFillOnly = false;
    };

    /// Logs the text with the selector's name in front. In the text, {0} is the time since the start of the
    /// program, and {1} the first of the other arguments.
    template <class... Args>
    void LogInfo(std::string_view text, const Args&... args) const;
    Order Decide(const AdProvider& mediation, const AdProvider& crossPromo) const;
    void Tag(const Order& order) const;
    Task<bool> PrepareOrTimeout(AdProvider provider, std::string placement, CancellationToken token) const;
    Task<> WaitForRemoteSettings(CancellationToken token);
    Task<IAdProvider*> SelectMediation(AdProvider mediation, std::string placement, bool immediate,
                                       CancellationToken token) const;
    Task<IAdProvider*> SelectInCycles(Order order, std::string placement, bool immediate,
                                      CancellationToken token) const;

    std::string logPreamble;
    std::shared_ptr<Configuration::RazirSelectorConfigNode> configNode;
    const Type& unit;
    RazirFirebaseConfigurationImporter importer;
    std::shared_ptr<Configuration::RazirSelectorAdUnitConfig> adUnitConfig;  ///< remote settings change it
    /// The Clock::RealTime() at which Select() stops waiting for remote settings. Set by the first Select().
    std::optional<double> waitsUntil;
    int32_t nonCrossPromoAdCounter = 0;  ///< paid impressions since the last cross-promotion
    int32_t crossPromoAdCounter = 0;
    bool firstNonCpFired = false;  ///< a paid advertisement has been shown; only for tracking
};

template <class T>
class RazirSelector : public SelectorFor<T, RazirChoice> {};

}  // namespace Veltrane::Advertisements::Selectors
