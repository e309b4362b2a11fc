#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/core/Ref.h"
#include "platform/vendors/MediationKit.h"
#include "sdk/log/Namespaces.h"
#include "sdk/vendors/VendorBehaviour.h"

namespace platform {
class SceneObject;
}

namespace Veltrane {

/// Simulates the mediation library, which gets advertisements from several networks. Loading takes a moment,
/// then SimulatedAdvertisement shows invented games. Also reports payments and rewards.
class SimulatedMediation : public MediationKit {
public:
    explicit SimulatedMediation(VendorBehaviour behaviour = VendorBehaviour::Usual) : behaviour(behaviour) {}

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
    /// Loads an advertisement after a delay and passes the result to `told`. Fails if the device is offline.
    void Load(Stock& stock, std::function<void(bool isLoaded)> told);
    /// Takes the loaded advertisement out of the stock. Returns true if the caller can show it now. If it
    /// returns false, `fail` is called later. Only with VendorBehaviour::Silent, a loaded advertisement is
    /// neither shown nor reported as failed.
    bool TakeToShow(Stock& stock, const std::function<void(const Error&)>& fail);
    void ReportImpression(const Ad& ad);

    VendorBehaviour behaviour;
    bool isStarted = false, isInitialized = false, loadsRewardedItself = true;
    Stock interstitials = Stock::Empty, videos = Stock::Empty, banners = Stock::Empty;
    Ref<SceneObject> shownBanner;
    /// Timers hold a weak_ptr to it, and do nothing once this object is destroyed.
    std::shared_ptr<int> lifetime = std::make_shared<int>();
};

}  // namespace Veltrane
