/*
 * Turns results into text for AdUnitAccess, adding the reward where a dynamic_cast finds an
 * IRewardedAdResult.
 */
#include "sdk/ads/AdUnitAccess.h"

#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"

namespace Veltrane::Advertisements {

// For a RewardedAdResult the reward appears twice: in this prefix and again in the text from
// ToString().
std::string DescribeShown(const IAdResult& result) {
    auto rewarded = dynamic_cast<const IRewardedAdResult*>(&result);
    return (rewarded ? Format("WasRewarded:{0} ", rewarded->WasRewarded) : "") +
           "Result: " + result.ToString();
}

std::string DescribeFinished(const IAdResult& result) {
    // Without a provider the text ends in an empty line, where ToString() would print "null".
    auto provider = result.ProviderType ? result.ProviderType->Name() : "";
    if (auto rewarded = dynamic_cast<const IRewardedAdResult*>(&result))
        return Format("Finished Success:{0} Rewarded:{1} Clicked:{2} \n{3}", result.WasSuccess,
                      rewarded->WasRewarded, result.WasClicked, provider);
    return Format("Finished Success:{0} Clicked:{1}  \n{2}", result.WasSuccess, result.WasClicked, provider);
}

void RegisterAdUnitAccess(TypeRegistry& types) {
    types.AddInterface<AdUnitAccess>("Veltrane.Advertisements.AdUnitAccess");
}

}  // namespace Veltrane::Advertisements
