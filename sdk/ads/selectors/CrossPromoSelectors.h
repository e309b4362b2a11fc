#pragma once

#include "sdk/ads/selectors/FirstReadySelector.h"

namespace Veltrane::Advertisements::Selectors {

/// Prefers one provider: the one for our own games (cross-promotion) if `favoursCrossPromo` is set, otherwise
/// the first of the others. If this provider doesn't answer in time, FirstReadyChoice decides.
class FavouriteChoice : public Choice {
public:
    Task<IAdProvider*> Select(AdProviders providers, std::string placement, bool immediate,
                              CancellationToken token) override;

protected:
    FavouriteChoice(const Type& unit, bool favoursCrossPromo)
        : others(unit), favoursCrossPromo(favoursCrossPromo) {}

private:
    FirstReadyChoice others;
    bool favoursCrossPromo;
};

class CrossPromoFirstChoice : public FavouriteChoice {
public:
    explicit CrossPromoFirstChoice(const Type& unit) : FavouriteChoice(unit, true) {}
};
class CrossPromoLastChoice : public FavouriteChoice {
public:
    explicit CrossPromoLastChoice(const Type& unit) : FavouriteChoice(unit, false) {}
};

template <class T>
class CrossPromoFirstSelector : public SelectorFor<T, CrossPromoFirstChoice> {};
template <class T>
class CrossPromoLastSelector : public SelectorFor<T, CrossPromoLastChoice> {};

}  // namespace Veltrane::Advertisements::Selectors
