/*
 * Names the ad units and turns the results of shows into text. The interfaces of the three ad
 * units attach a name to their type in Describe(), and AdUnitNameOf() reads it back. ToString()
 * combines the result's runtime class with ProviderType, which stays null if the controller had no
 * provider when the show ended.
 */
#include "sdk/ads/AdResult.h"

#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"

namespace Veltrane::Advertisements {
namespace {

std::string ProviderName(const IAdResult& result) {
    return result.ProviderType ? result.ProviderType->Name() : "null";
}

}  // namespace

std::string AdUnitNameOf(const Type& resultType) {
    auto name = resultType.Markers().Find<AdUnitNameAttribute>();
    return name ? name->adUnitName : resultType.Name();
}

void IInterstitialAdResult::Describe(TypeBuilder<IInterstitialAdResult>& type) {
    type.With(AdUnitNameAttribute{"Interstitial"});
}

void IRewardedAdResult::Describe(TypeBuilder<IRewardedAdResult>& type) {
    type.With(AdUnitNameAttribute{"Rewarded"});
}

void IBannerAdResult::Describe(TypeBuilder<IBannerAdResult>& type) {
    type.With(AdUnitNameAttribute{"Banner"});
}

// The numbers choose the arguments, so WasSuccess is printed before the type. An ErrorDescription
// of "No fill" ends the text with "Error: No fill "; an empty one leaves two spaces after the
// provider.
std::string AdResultBase::ToString() const {
    return Format("Result: WasSuccess: {1} Type: {0} Provider: {2} {3} ", RuntimeTypeOf(*this).Name(),
                  WasSuccess, ProviderName(*this),
                  ErrorDescription.empty() ? "" : "Error: " + ErrorDescription);
}

// Leaves out ErrorDescription, unlike the base version: the reason of a failure must be read from
// the field.
std::string RewardedAdResult::ToString() const {
    return Format("Result: WasSuccess: {1} WasRewarded: {2} Type: {0} Provider: {3}  ",
                  RuntimeTypeOf(*this).Name(), WasSuccess, WasRewarded, ProviderName(*this));
}

// The type lists repeat the C++ bases of each class, and a base is added before the types that
// extend it.
void RegisterAdResult(TypeRegistry& types) {
    types.AddInterface<IAdResult>("Veltrane.Advertisements.IAdResult");
    types.AddInterface<IInterstitialAdResult, IAdResult>("Veltrane.Advertisements.IInterstitialAdResult");
    types.AddInterface<IRewardedAdResult, IAdResult>("Veltrane.Advertisements.IRewardedAdResult");
    types.AddInterface<IBannerAdResult, IAdResult>("Veltrane.Advertisements.IBannerAdResult");
    types.Add<AdResultBase, IAdResult>("Veltrane.Advertisements.AdResultBase");
    types.Add<InterstitialAdResult, AdResultBase, IInterstitialAdResult>(
        "Veltrane.Advertisements.InterstitialAdResult");
    types.Add<RewardedAdResult, AdResultBase, IRewardedAdResult>("Veltrane.Advertisements.RewardedAdResult");
    types.Add<BannerAdResult, AdResultBase, IBannerAdResult>("Veltrane.Advertisements.BannerAdResult");
}

}  // namespace Veltrane::Advertisements
