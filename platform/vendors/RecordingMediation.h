#pragma once

#include <string>
#include <vector>

#include "platform/vendors/MediationKit.h"

namespace platform {

/// Replaces the mediation library, for example in tests. It only records the calls as text in `calls`. It
/// raises no signals by itself: a test raises those that it needs.
class RecordingMediation : public MediationKit {
public:
    std::vector<std::string> calls;
    bool isInterstitialReady = false, isRewardedAvailable = false, isCapped = false;

    void ValidateIntegration() override { Record("ValidateIntegration"); }
    void LaunchTestSuite() override { Record("LaunchTestSuite"); }
    void LoadRewardedByHand() override { Record("LoadRewardedByHand"); }
    void SetAdaptersDebug(bool isOn) override { Record("SetAdaptersDebug", Text(isOn)); }
    void SetMetaData(const std::string& key, const std::string& value) override { Record(key, value); }
    void SetSegment(const std::string& name) override { Record("SetSegment", name); }
    void TrackNetworkState(bool isOn) override { Record("TrackNetworkState", Text(isOn)); }
    void SetUserId(const std::string& id) override { Record("SetUserId", id); }
    void SetConsent(bool isGranted) override { Record("SetConsent", Text(isGranted)); }
    void Initialize(const std::string& appKey) override { Record("Initialize", appKey); }

    void LoadInterstitial() override { Record("LoadInterstitial"); }
    bool IsInterstitialReady() override { return isInterstitialReady; }
    void ShowInterstitial(const std::string& placement) override { Record("ShowInterstitial", placement); }
    bool IsInterstitialCapped(const std::string&) override { return isCapped; }

    void LoadRewarded() override { Record("LoadRewarded"); }
    bool IsRewardedAvailable() override { return isRewardedAvailable; }
    void ShowRewarded(const std::string& placement) override { Record("ShowRewarded", placement); }
    bool IsRewardedCapped(const std::string&) override { return isCapped; }

    void LoadBanner(const std::string& placement) override { Record("LoadBanner", placement); }
    void HideBanner() override { Record("HideBanner"); }
    void DisplayBanner() override { Record("DisplayBanner"); }
    void DestroyBanner() override { Record("DestroyBanner"); }

private:
    static const char* Text(bool value) { return value ? "true" : "false"; }
    void Record(const std::string& call, const std::string& argument = "") {
        calls.push_back(argument.empty() ? call : call + " " + argument);
    }
};

}  // namespace platform
