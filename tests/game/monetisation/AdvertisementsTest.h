#pragma once

#include "game/monetisation/ZQPluginsBinding.h"
#include "sdk/ads/AdvertisementsService.h"
#include "sdk/ads/RegisterTypes.h"
#include "sdk/ads/StateEventBase.h"
#include "sdk/host/BehaviourHostService.h"
#include "sdk/host/InputService.h"
#include "tests/game/GameTest.h"
#include "tests/game/TestRemoteConfigService.h"

namespace Game {

using Veltrane::Advertisements::AdState;

/// An advertising partner whose answers the test chooses. Its page covers the game while it is shown.
template <class Result, class PlainResult>
class TestPartner : public Veltrane::Advertisements::StateEventBase,
                    public Veltrane::Advertisements::IAdUnitProvider<Result> {
public:
    static inline TestPartner* last = nullptr;
    static inline bool isReady = true;
    static inline std::vector<std::string> shown;     ///< the placements it was asked to show
    static inline AdState answer = AdState::Showing;  ///< the answer to each request

    TestPartner() {
        last = this;
        StateChanged.Add([this](AdState state) {
            if (state == AdState::Showing) OpenPage();
            if (state == AdState::Finished || state == AdState::ShowFailed) ClosePage();
        });
    }
    ~TestPartner() override {
        if (last == this) last = nullptr;
    }
    void OpenPage() {
        if (page) return;
        page = World::Current().CreateInactive("Page");
        page->Add<EventSystem>()->takesOver = true;
        page->SetActive(true);
    }
    void ClosePage() {
        if (!page) return;
        page->SetActive(false);
        std::exchange(page, nullptr)->Destroy();
    }
    std::shared_ptr<Result> CurrentResult() override { return result; }
    void Initialize() override {}
    void Deinitialize() override { ClosePage(); }
    void Prepare(const std::string&) override { SetState(isReady ? AdState::Ready : AdState::PrepareFailed); }
    void Show(const std::string& placement) override {
        result = std::make_shared<PlainResult>(placement);
        result->WasSuccess = true;
        shown.push_back(placement);
        if (answer != AdState::Default) SetState(answer);
    }
    bool IsReady() const override { return isReady; }
    double ExpectedRevenue() const override { return 1; }
    void Close() { SetState(AdState::Finished); }
    using StateEventBase::SetState;

    std::shared_ptr<Result> result;
    Ref<SceneObject> page;
};
using TestInterstitials = TestPartner<Veltrane::Advertisements::IInterstitialAdResult,
                                      Veltrane::Advertisements::InterstitialAdResult>;
using TestVideos =
    TestPartner<Veltrane::Advertisements::IRewardedAdResult, Veltrane::Advertisements::RewardedAdResult>;

/// A binding and a partner for advertisements. Remote values arrive when the test calls Deliver().
class AdvertisementsTest : public ::testing::Test {
protected:
    AdvertisementsTest() {
        using namespace Veltrane;
        StaticState::ResetAll();
        Core::Reset();
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        Events::RegisterEventTypes(types);
        Localization::RegisterLocalizationTypes(types);
        UI::RegisterUITypes(types);
        Advertisements::RegisterAdsTypes(types);
        RegisterGameTypes(types);
        types.InAssembly("Tests");
        types.Add<TestRemoteConfigService, CoreService>("Game.TestRemoteConfigService");
        types.Add<TestInterstitials, Advertisements::IAdUnitProvider<Advertisements::IInterstitialAdResult>>(
            "Game.TestInterstitials");
        types.Add<TestVideos, Advertisements::IAdUnitProvider<Advertisements::IRewardedAdResult>>(
            "Game.TestVideos");
        TestInterstitials::isReady = TestVideos::isReady = true;
        TestInterstitials::shown.clear();
        TestVideos::shown.clear();
        TestInterstitials::answer = TestVideos::answer = AdState::Showing;
        Resources::Current().Provide("Core/config", "{}");
        Core::Initialize();
        binding = World::Current().Create("Binding")->Add<ZQPluginsBinding>();
        refusals =
            IAdvertisements::OnVideoRefusedAction.Add([this](auto bonus) { refused.push_back(bonus); });
        payments = IAdvertisements::OnVideoWatchedAction.Add([this](auto bonus) { paid.push_back(bonus); });
        app.Advance(1s);
    }
    ~AdvertisementsTest() override { Core::Reset(); }

    void Deliver(std::initializer_list<std::pair<std::string, std::string>> values) {
        Veltrane::Firebase::RemoteValues delivered{{ZQPluginsBinding::VERSION_ON_STORE_KEY, "1.0"}};
        for (auto& [key, value] : values) delivered[key] = value;
        TestRemoteConfigService::succeed(delivered);
    }

    using Bonus = IAdvertisements::BonusType;
    TestApp app;
    LogCapture log;
    Ref<ZQPluginsBinding> binding;
    std::vector<Bonus> refused, paid;
    ScopedConnection refusals, payments;
};

}  // namespace Game
