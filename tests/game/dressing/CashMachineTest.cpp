#include "game/shell/neighbours/ZQPluginsBinding.h"
#include "game/shell/values/ResourcesHUD.h"
#include "game/world/dressing/ATMController.h"
#include "game/world/people/Player.h"
#include "tests/game/GameTest.h"

namespace Game {

class CashMachineTest : public GameTest {
protected:
    CashMachineTest() {
        ZQPluginsBinding::isInReview = false;
        advertisements = World::Current().Create("Advertisements")->Add<ZQPluginsBinding>();
    }
    ATMController& MakeMachine(const Vector3& place = {}) {
        auto object = World::Current().Create("Machine");
        object->SetPosition(place);
        auto offer = World::Current().Create("Offer", object);
        auto machine = object->Add<ATMController>();
        machine->atmParent = offer;
        return *machine;
    }

    Ref<ZQPluginsBinding> advertisements;
};

TEST_F(CashMachineTest, RoundsHalvesToTheEvenFifty) {
    for (auto [cost, payout] : {std::pair{112.5f, 500}, {131.25f, 600}, {143.75f, 600}})
        EXPECT_EQ(ATMController::RoundTo(cost * 4 + 50, 50), payout) << cost;
}

TEST_F(CashMachineTest, PaysAtTheTappedOneAndRaisesAll) {
    auto &near = MakeMachine(), &other = MakeMachine();
    app.Advance(20ms);
    ResourcesHUD::TicketsAmount = 2;
    near.OnClick();
    EXPECT_EQ(ResourcesHUD::MoneyAmount, 50);
    EXPECT_EQ(ATMController::Payout(), 150);
    other.OnClick();
    EXPECT_EQ(ResourcesHUD::MoneyAmount, 200);
}

TEST_F(CashMachineTest, PaysNothingForARefusedVideo) {
    auto &refused = MakeMachine(), &other = MakeMachine();
    app.Advance(20ms);
    refused.OnClick();  // nobody plays videos
    ResourcesHUD::TicketsAmount = 1;
    other.OnClick();
    EXPECT_EQ(ResourcesHUD::MoneyAmount, 50);
}

TEST_F(CashMachineTest, ForgetsATapWhenAnotherVideoPays) {
    auto& machine = MakeMachine();
    app.Advance(20ms);
    ZQPluginsBinding::videoPlayer = [](auto, auto) {};
    machine.OnClick();
    EXPECT_TRUE(machine.isClicked);
    ZQPluginsBinding::OnVideoWatchedAction.Raise(ZQPluginsBinding::BonusType::video_button_reward);
    EXPECT_FALSE(machine.isClicked);
    EXPECT_EQ(ResourcesHUD::MoneyAmount, 0);
}

TEST_F(CashMachineTest, OffersWhileThePlayerIsNear) {
    auto &near = MakeMachine({59, 0, 0}), &far = MakeMachine({61, 0, 0});
    auto player = World::Current().Create("Player")->Add<Player>();
    Player::Instance = Ref(player);
    app.Advance(400ms);
    EXPECT_FALSE(near.atmParent->IsActive());
    app.Advance(200ms);
    EXPECT_TRUE(near.atmParent->IsActive());
    EXPECT_FALSE(far.atmParent->IsActive());
    ZQPluginsBinding::isInReview = true;
    app.Advance(1100ms);
    EXPECT_FALSE(near.atmParent->IsActive());
}

}  // namespace Game
