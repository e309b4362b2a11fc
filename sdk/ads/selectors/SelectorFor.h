#pragma once

#include <algorithm>

#include "sdk/ads/AdResult.h"
#include "sdk/ads/IAdUnitProvider.h"
#include "sdk/ads/ISelector.h"

namespace Veltrane::Advertisements::Selectors {

using AdProvider = std::shared_ptr<IAdProvider>;
using AdProviders = std::vector<AdProvider>;

/// Chooses a provider. This is the part of a selector that is the same for all ad units.
class Choice {
public:
    virtual ~Choice() = default;
    /// Returns one of the providers, or null. See ISelector::SelectProvider().
    virtual Task<IAdProvider*> Select(AdProviders providers, std::string placement, bool immediate,
                                      CancellationToken token) = 0;
    virtual void OnFinished(const IAdResult& /*result*/) {}
};

/// The selector of one ad unit. T is the unit's result interface. UnitChoice derives from Choice and chooses
/// the provider; its constructor takes TypeOf<T>().
template <class T, class UnitChoice>
class SelectorFor : public ISelector<T> {
public:
    Task<std::shared_ptr<IAdUnitProvider<T>>> SelectProvider(AdUnitProviders<T> providers,
                                                             std::string placement, bool immediate,
                                                             CancellationToken token) override {
        auto choosing = choice.Select({providers.begin(), providers.end()}, placement, immediate, token);
        TaskSource<std::shared_ptr<IAdUnitProvider<T>>> chosen;
        choosing.WhenDone([choosing, chosen, providers] {
            try {
                auto known = std::ranges::find(providers, choosing.Result(),
                                               [](auto& provider) -> IAdProvider* { return provider.get(); });
                chosen.Succeed(known == providers.end() ? nullptr : *known);
            } catch (...) {
                chosen.Fail(std::current_exception());
            }
        });
        return chosen.Task();
    }
    void OnFinished(const std::shared_ptr<T>& result) override { choice.OnFinished(*result); }

private:
    UnitChoice choice{TypeOf<T>()};
};

}  // namespace Veltrane::Advertisements::Selectors
