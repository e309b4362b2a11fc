#pragma once

#include "sdk/ads/selectors/SelectorFor.h"

namespace Veltrane::Advertisements::Selectors {

/// Who is ready, else who reports first of all.
class FirstReadyChoice : public Choice {
public:
    explicit FirstReadyChoice(const Type&) {}
    Task<IAdProvider*> Select(AdProviders providers, std::string placement, bool immediate,
                              CancellationToken token) override;
};

template <class T>
class FirstReadySelector : public SelectorFor<T, FirstReadyChoice> {};

}  // namespace Veltrane::Advertisements::Selectors
