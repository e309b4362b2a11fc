#include "platform/vendors/RecordingMediation.h"
#include "sdk/ads/legacy/RAZIR.h"
#include "sdk/ads/mediation/MediationUtils.h"
#include "tests/sdk/ads/ScriptedProvider.h"

namespace Veltrane::Advertisements {
namespace {

using namespace std::chrono_literals;
using Mediation::MediationUtils;
using Quillfen::VezorEvidar::RAZIR;

TEST_F(AdsTest, TheOlderInterfaceTellsEachEventOnce) {
    MediationUtils::Reset();
    RecordingMediation kit;
    MediationKit::Ad ad;
    Start("{}");
    auto facade = RAZIR::Instance();
    EXPECT_EQ(RAZIR::Instance(), facade);
    Core::Deinitialize();
    app.Advance(1s);
    Core::Initialize();
    app.Advance(1s);

    std::string told;
    std::vector<ScopedConnection> connections;
    connections.emplace_back(RAZIR::VideoDisplayEvent.Add([&] { told += "shown "; }));
    connections.emplace_back(RAZIR::VideoSuccessEvent.Add([&] { told += "earned "; }));
    connections.emplace_back(RAZIR::VideoCancelEvent.Add([&] { told += "cancelled "; }));
    connections.emplace_back(RAZIR::VideoFailEvent.Add([&] { told += "failed "; }));
    kit.Initialized.Raise();
    kit.isRewardedAvailable = true;
    kit.rewarded.Available.Raise(ad);
    RAZIR::ShowRewarded("shop");
    kit.rewarded.Opened.Raise(ad);
    kit.rewarded.Closed.Raise(ad);
    EXPECT_EQ(told, "shown cancelled ");
    EXPECT_THROW(RAZIR::GetParameter("x"), NotSupportedError);
    MediationUtils::Reset();
}

}  // namespace
}  // namespace Veltrane::Advertisements
