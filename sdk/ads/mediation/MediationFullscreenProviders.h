/*
 * Provides interstitials and rewarded videos from the mediation library. MediationProviderBase
 * runs the common steps of Prepare() and Show(). The classes here add the library calls and event
 * handlers for their kind of advertisement, and create results that also carry the library's data
 * on it.
 */
#pragma once

#include "sdk/ads/AdResult.h"
#include "sdk/ads/mediation/MediationProviderBase.h"

namespace Veltrane::Advertisements::Mediation {

class MediationInterstitialAdResult : public InterstitialAdResult {
public:
    using InterstitialAdResult::InterstitialAdResult;
    // Holds default values until the library reports that the advertisement was shown, opened or
    // closed, or that showing it failed. Each of these events overwrites it.
    MediationKit::Ad adInfo;
};

class MediationRewardedAdResult : public RewardedAdResult {
public:
    using RewardedAdResult::RewardedAdResult;
    // Also updated when the reward comes, even if the video has closed by then.
    MediationKit::Ad adInfo;
};

class MediationInterstitialProvider : public MediationProviderBase<IInterstitialAdResult>,
                                      public IPlacementCap {
public:
    // Asks the library and doesn't rely on State(), because the library may have loaded the next
    // advertisement by itself.
    bool IsReady() const override { return Kit().IsInterstitialReady(); }
    bool IsCapped(const std::string& placement) const override {
        return Kit().IsInterstitialCapped(placement);
    }

protected:
    std::shared_ptr<IInterstitialAdResult> CreateResult(const std::string& placement) override {
        return std::make_shared<MediationInterstitialAdResult>(placement);
    }
    void PrepareInternal(const std::string& placement) override;
    void ShowInternal(const std::string& placement) override;
    void BindEvents() override;
};

class MediationRewardedProvider : public MediationProviderBase<IRewardedAdResult>, public IPlacementCap {
public:
    bool IsReady() const override { return Kit().IsRewardedAvailable(); }
    bool IsCapped(const std::string& placement) const override { return Kit().IsRewardedCapped(placement); }

protected:
    std::shared_ptr<IRewardedAdResult> CreateResult(const std::string& placement) override {
        return std::make_shared<MediationRewardedAdResult>(placement);
    }
    void PrepareInternal(const std::string& placement) override;
    void ShowInternal(const std::string& placement) override;
    void BindEvents() override;

private:
    void TakeReady(const MediationKit::Ad& ad);
    void BeginResult();

    std::shared_ptr<IRewardedAdResult> shown;  ///< result of the last video; its reward may come late
    // The video that `shown` belongs to has closed. Cleared when the next one opens.
    bool hasClosed = false;
};

}  // namespace Veltrane::Advertisements::Mediation
