#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/core/Ref.h"
#include "platform/vendors/MediationKit.h"
#include "sdk/log/Namespaces.h"
#include "sdk/vendors/Mood.h"

namespace platform {
class SceneObject;
}

namespace Veltrane {

/// Stands in for the mediation kit where there is a player but no partner: loads after a while, shows made-up
/// advertisements, and pays.
class SimulatedMediation : public MediationKit {
public:
    explicit SimulatedMediation(Mood mood = Mood::Usual) : mood(mood) {}

    void ValidateIntegration() override {}
    void LaunchTestSuite() override {}
    void LoadRewardedByHand() override { loadsRewardedItself = false; }
    void SetAdaptersDebug(bool) override {}
    void SetMetaData(const std::string&, const std::string&) override {}
    void SetSegment(const std::string&) override {}
    void TrackNetworkState(bool) override {}
    void SetUserId(const std::string&) override {}
    void SetConsent(bool) override {}
    void Initialize(const std::string& appKey) override;

    void LoadInterstitial() override;
    bool IsInterstitialReady() override { return interstitials == Stock::Loaded; }
    void ShowInterstitial(const std::string& placement) override;
    bool IsInterstitialCapped(const std::string&) override { return false; }

    void LoadRewarded() override;
    bool IsRewardedAvailable() override { return videos == Stock::Loaded; }
    void ShowRewarded(const std::string& placement) override;
    bool IsRewardedCapped(const std::string&) override { return false; }

    void LoadBanner(const std::string& placement) override;
    void HideBanner() override;
    void DisplayBanner() override;
    void DestroyBanner() override;

private:
    enum class Stock { Empty, Loading, Loaded };

    void After(float seconds, std::function<void()> call);
    /// Tells whether there is one, which takes a network.
    void Load(Stock& stock, std::function<void(bool isLoaded)> told);
    /// False when there is none, or the partner is in no mood to show it.
    bool TakeToShow(Stock& stock, const std::function<void(const Error&)>& fail);
    void ReportImpression(const Ad& ad);

    Mood mood;
    bool isStarted = false, isInitialized = false, loadsRewardedItself = true;
    Stock interstitials = Stock::Empty, videos = Stock::Empty, banners = Stock::Empty;
    Ref<SceneObject> shownBanner;
    std::shared_ptr<int> mark = std::make_shared<int>();  ///< what comes later than the end does nothing
};

}  // namespace Veltrane
