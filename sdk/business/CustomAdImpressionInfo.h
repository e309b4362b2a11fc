/*
 * Builds an impression record from plain values, so that revenue from outside the advertisements
 * service can go through the same tracker as other impressions. The mediation is given as an enum
 * value and turned into the name that the base class stores.
 */
#pragma once

#include "sdk/ads/AdImpressionInfo.h"
#include "sdk/ads/mediation/MediationUtils.h"
#include "sdk/services/IAttributionService.h"

namespace Veltrane::BusinessLogic {

/// A paid impression that the advertisements service doesn't report, for example of a billboard in the game.
class CustomAdImpressionInfo : public Advertisements::AdImpressionInfo {
public:
    static constexpr const char* AppLovinMaxName = "AlMAX";

    CustomAdImpressionInfo(Attribution::AdRevenueMediation mediation, std::string placement, double revenue,
                           std::string adNetwork, std::string adFormat, std::string adUnitId)
        : AdImpressionInfo(NameOf(mediation), std::move(placement), revenue, std::move(adNetwork),
                           std::move(adFormat), std::move(adUnitId)) {}

private:
    // Static because it runs while the arguments of the base constructor are evaluated, before the
    // object exists. Values other than the two named ones, including Custom, give "Custom".
    static const char* NameOf(Attribution::AdRevenueMediation mediation) {
        using Attribution::AdRevenueMediation;
        if (mediation == AdRevenueMediation::PrimaryMediation)
            return Advertisements::Mediation::MediationUtils::MediationName;
        return mediation == AdRevenueMediation::AppLovinMax ? AppLovinMaxName : "Custom";
    }
};

}  // namespace Veltrane::BusinessLogic
