#include "game/monetisation/ZQPluginsBinding.h"
#include "game/money/Balances.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/GameInput.h"
#include "game/world/effects/WorldText.h"
#include "game/world/loot/ATMController.h"
#include "game/world/people/Player.h"
#include "platform/device/Screen.h"
#include "platform/input/Input.h"
#include "platform/physics/Collider.h"
#include "platform/render/Camera.h"
#include "platform/render/PictureView.h"
#include "tests/game/GameTest.h"

namespace Game {

class CashMachineTest : public GameTest {
protected:
    CashMachineTest() {
        ZQPluginsBinding::EndReview();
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
    Balances::TicketsAmount = 2;
    near.OnClick();
    EXPECT_EQ(Balances::MoneyAmount, 50);
    EXPECT_EQ(ATMController::Payout(), 150);
    other.OnClick();
    EXPECT_EQ(Balances::MoneyAmount, 200);
}

TEST_F(CashMachineTest, ShowsWhatItWillPayWhereverMoneyWasTaken) {
    auto &first = MakeMachine(), &second = MakeMachine();
    for (auto machine : {&first, &second}) machine->cashText = machine->Owner().Add<WorldText>();
    auto sign = first.Owner().Add<PictureView>();
    Player::Instance = Ref(World::Current().Create("Player")->Add<Player>());
    app.Advance(20ms);
    Balances::TicketsAmount = 1;
    second.OnClick();
    app.Advance(1600ms);
    EXPECT_EQ(first.cashText->text, "150$");
    EXPECT_EQ(second.cashText->text, "150$");
    uint8_t red = 0;
    for (size_t at = 0; auto part : sign->picture->Pixels()) red = std::max(red, at++ % 4 == 0 ? part : red);
    EXPECT_GT(red, 200) << "the letters are white, only their rims are black";
}

/// The tap is tested through the active camera, against objects of the layer "Vehicles" only. Objects in
/// front don't block it.
TEST_F(CashMachineTest, IsTappedInTheWorld) {
    Screen::Current().Resize(200, 200);
    World::Current().Create("Input")->Add<GameInput>();
    auto manager = World::Current().Create("Cameras")->Add<CameraManager>();
    manager->vehicleCamera = World::Current().Create("Camera")->Add<Camera>();
    ZQPluginsBinding::videoPlayer = [](auto, auto) {};
    auto& machine = MakeMachine({0, 0, 20});
    machine.atmParent = nullptr;
    auto makeSolid = [](SceneObject& object, const char* layer) {
        object.SetLayer(Layers::ByName(layer));
        object.Add<Collider>()->Reshape();
    };
    makeSolid(machine.Owner(), "Vehicles");
    auto wall = World::Current().Create("Wall");
    wall->SetPosition({0, 0, 10});
    makeSolid(*wall, "Default");
    app.Advance(40ms);
    auto isTappedAt = [&](Vector2 pixel) {
        Input::Current().PointerDown(pixel);
        app.Advance(20ms);
        Input::Current().PointerUp(pixel);
        app.Advance(20ms);
        return machine.isClicked;
    };
    EXPECT_FALSE(isTappedAt({20, 100}));
    Input::Current().PointerDown({100, 100});  // a finger that begins to turn the view
    app.Advance(20ms);
    Input::Current().PointerMove({150, 100});
    Input::Current().PointerUp({150, 100});
    app.Advance(40ms);
    EXPECT_FALSE(isTappedAt({20, 100}));
    EXPECT_TRUE(isTappedAt({100, 100}));
}

TEST_F(CashMachineTest, PaysNothingForARefusedVideo) {
    auto &refused = MakeMachine(), &other = MakeMachine();
    app.Advance(20ms);
    refused.OnClick();  // no video is available
    Balances::TicketsAmount = 1;
    other.OnClick();
    EXPECT_EQ(Balances::MoneyAmount, 50);
}

TEST_F(CashMachineTest, ForgetsATapWhenAnotherVideoPays) {
    auto& machine = MakeMachine();
    app.Advance(20ms);
    ZQPluginsBinding::videoPlayer = [](auto, auto) {};
    machine.OnClick();
    EXPECT_TRUE(machine.isClicked);
    ZQPluginsBinding::OnVideoWatchedAction.Raise(ZQPluginsBinding::BonusType::video_button_reward);
    EXPECT_FALSE(machine.isClicked);
    EXPECT_EQ(Balances::MoneyAmount, 0);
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

    ZQPluginsBinding::isInReview = false;
    near.Owner().SetActive(false);
    near.Owner().SetActive(true);
    app.Advance(600ms);
    EXPECT_TRUE(near.atmParent->IsActive());
}

}  // namespace Game
