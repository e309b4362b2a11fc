#pragma once

#include "sdk/ads/selectors/RazirFirebaseConfigurationImporter.h"
#include "sdk/ads/selectors/SelectorFor.h"

namespace Veltrane::Advertisements::Selectors {

/// Chooses between paid advertisements and those for our own games. Ours stand in when the others don't get
/// ready, may not be shown or would earn too little, and go first once in so many impressions:
///
///     order by interval → wait for remote settings → earns enough? → (immediate: who is ready) → cycles:
///     the first choice prepares, then the other one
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
        bool isCrossPromoAllowed = true;  ///< its number is not used up
        bool isNoFillOnly = false;        ///< it never goes first
    };

    template <class... Args>
    void LogInfo(std::string_view text, const Args&... args) const;
    Order Decide(const AdProvider& mediation, const AdProvider& crossPromo) const;
    void Tag(const Order& order) const;
    Task<bool> PrepareOrTimeout(AdProvider provider, std::string placement, CancellationToken token) const;
    Task<> WaitForRemoteSettings(CancellationToken token);
    Task<IAdProvider*> SelectMediation(AdProvider mediation, std::string placement,
                                       CancellationToken token) const;
    Task<IAdProvider*> SelectInCycles(Order order, std::string placement, CancellationToken token) const;

    std::string logPreamble;
    std::shared_ptr<Configuration::RazirSelectorConfigNode> configNode;
    const Type& unit;
    RazirFirebaseConfigurationImporter importer;
    std::shared_ptr<Configuration::RazirSelectorAdUnitConfig> adUnitConfig;  ///< may change at any time
    std::optional<double> waitsUntil;    ///< for remote settings: once for all selections
    int32_t nonCrossPromoAdCounter = 0;  ///< successful ones since the last of ours
    int32_t crossPromoAdCounter = 0;
    bool firstNonCpFired = false;
};

template <class T>
class RazirSelector : public SelectorFor<T, RazirChoice> {};

}  // namespace Veltrane::Advertisements::Selectors
