#pragma once

#include "sdk/ads/selectors/SelectorFor.h"

namespace Veltrane::Advertisements::Selectors {

/// Chooses the first provider that is ready. If there is none, all providers prepare, and the one that
/// answers first is chosen, even if it has failed.
class FirstReadyChoice : public Choice {
public:
    explicit FirstReadyChoice(const Type&) {}
    Task<IAdProvider*> Select(AdProviders providers, std::string placement, bool immediate,
                              CancellationToken token) override;
};

template <class T>
class FirstReadySelector : public SelectorFor<T, FirstReadyChoice> {};

}  // namespace Veltrane::Advertisements::Selectors
