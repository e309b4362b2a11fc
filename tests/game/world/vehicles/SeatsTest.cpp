#include <optional>

#include "game/base/Remark.h"
#include "game/shell/hud/IndicatorHintArrow.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/bots/TrafficCar.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/controls/GameInput.h"
#include "game/world/controls/KeyboardControls.h"
#include "game/world/controls/SteeringWheel.h"
#include "game/world/controls/UIVirtualJoystick.h"
#include "game/world/vehicles/AeroplaneController.h"
#include "game/world/vehicles/TriggerDriverEnterPoint.h"
#include "game/world/vehicles/VehicleEnter.h"
#include "game/world/vehicles/VehicleFit.h"
#include "platform/canvas/Canvas.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/Raycaster.h"
#include "platform/models/ModelView.h"
#include "platform/physics/Walker.h"
#include "tests/game/world/vehicles/VehiclesTest.h"

namespace Game {
namespace {

class SeatsTest : public VehiclesTest {
protected:
    /// Creates the button above the car, for people who stand beside it.
    ButtonVehicle& MakeSign(VehicleSync& car) {
        auto sign = Make("button", {0, 2, 0}, &car.Owner());
        auto button = sign->Add<ButtonVehicle>();
        button->getInButton = Point("get in", {}, sign);
        sign->SetActive(true);
        car.buttonVehicle = button;
        auto zone = Make("zone", {0, 1, 0}, &car.Owner());
        auto shape = zone->Add<Collider>();
        shape->isZone = true;
        shape->size = {6, 2, 6};
        zone->Add<VehicleEnter>()->VehicleSync = &car;
        zone->SetActive(true);
        return *button;
    }
};

TEST_F(SeatsTest, TheDriverSitsAfterTheAnimationAndThenDrives) {
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true);
    car.RequestEntering(2, player, false, false, false);
    EXPECT_FALSE(car.wasUsed);

    car.isLocked = true;  // only locks out players who press the button; scenes can still seat people
    car.RequestEntering(0, player, false, false, false);
    EXPECT_EQ(car._seats[0].Player(), &player.Owner());
    EXPECT_TRUE(player.inVehicle());
    EXPECT_TRUE(PlayerInteraction::PlayerInVehicle());
    app.Advance(900ms);
    EXPECT_FALSE(car._seats[0].PlayerSitting());
    car.RequestExiting(player, false);  // too early: he isn't seated yet
    app.Advance(200ms);
    EXPECT_TRUE(car._seats[0].PlayerSitting());
    EXPECT_TRUE(car._vehicle->canDrive);

    auto& other = MakeCar(1, {6, 0.1f, 0});
    player.GetInVehicle(&other);
    EXPECT_FALSE(other._seats[0].Player()) << "nobody sits in two cars";
}

TEST_F(SeatsTest, LeavingSlowlyOrAtExactlyTheLimitPutsThePlayerBesideTheCar) {
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true);
    for (auto speed : {0.0f, 15.0f}) {
        car.EnterAnimationDuration = 1;
        GetIn(car, player);
        car.Find<CarController>()->currentSpeed = speed;
        player.GetOutVehicle();
        EXPECT_FLOAT_EQ(car.EnterAnimationDuration, 2.45f);
        app.Advance(2400ms);
        EXPECT_TRUE(player.inVehicle());
        app.Advance(100ms);
        EXPECT_FALSE(player.inVehicle()) << speed;
        EXPECT_FALSE(PlayerInteraction::PlayerInVehicle());
        EXPECT_FALSE(car._seats[0].Player());
        EXPECT_NEAR(player.Owner().Position().x, car.Owner().Position().x - 1.7f, 0.1f);
    }
}

TEST_F(SeatsTest, WhoJumpsOutAtSpeedFallsAndGetsIntoNothingBeforeHeStands) {
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true);
    GetIn(car, player);
    car.Find<CarController>()->currentSpeed = 30;
    player.GetOutVehicle();
    app.Advance(540ms);
    EXPECT_FALSE(player.inVehicle());
    EXPECT_TRUE(player.health->IsLying());
    player.GetInVehicle(&car);
    EXPECT_FALSE(car._seats[0].Player());
    app.Advance(15s);
    EXPECT_FALSE(player.health->IsLying());
    player.GetInVehicle(&car);
    EXPECT_TRUE(car._seats[0].Player());
}

TEST_F(SeatsTest, WhoJumpsOutOfAnAeroplaneIsHurtWhereHeLands) {
    auto& plane = MakeCar();
    plane.Find<CarController>()->DestroyNow();
    plane.Owner().Add<AeroplaneController>();
    auto& player = MakePerson("Player", true);
    GetIn(plane, player);
    plane.Find<Body>()->SetVelocity({0, 0, 10});
    player.GetOutVehicle();
    EXPECT_NEAR(player.currentVehicleVelocity, 36, 0.1f);
    app.Advance(540ms);
    EXPECT_TRUE(player.health->waitingForFallDamage);
    player.health->UpdateHealth(300);
    for (int touches = 0; touches < 3; ++touches) player.health->OnHit({});
    EXPECT_EQ(player.health->currentHealth, 200);
}

TEST_F(SeatsTest, GettingOutBesideAWallLeadsToTheOtherSide) {
    auto& car = MakeCar();
    auto wall = Make("Wall", {-1.4f, 1, 0});
    wall->Add<Collider>()->size = {0.3f, 2, 12};
    wall->SetActive(true);
    auto& player = MakePerson("Player", true);
    GetIn(car, player);
    player.GetOutVehicle();
    app.Advance(2600ms);
    EXPECT_NEAR(player.Owner().Position().x, car.Owner().Position().x + 1.7f, 0.1f);
}

/// Beside the street, a hill rises like a wall. Both are meshes, as in the city, and there is more ground
/// below them, on which the player must not be put.
TEST_F(SeatsTest, GettingOutBesideASteepSlopeLeadsToTheOtherSide) {
    constexpr float Street = 2, Hill = 5, Edge = -1.3f;
    auto ground = [&](const Vector3& middle, float tilt, float width) {
        auto piece = Make("Ground", middle);
        piece->SetRotation(Quaternion::FromEuler({0, 0, tilt}));
        piece->SetLocalScale({width, 1, 60});
        auto collider = piece->Add<Collider>();
        collider->form = Form::Mesh;
        collider->mesh = Mesh::Of(Shape::Plane);
        piece->SetActive(true);
    };
    ground({Edge + 20, Street, 0}, 0, 40);
    ground({Edge - 20, Hill, 0}, 0, 40);
    ground({Edge, (Street + Hill) / 2, 0}, -90, Hill - Street);
    auto& car = MakeCar();
    car.Owner().SetPosition({0, Street, 0});
    auto& player = MakePerson("Player", true);
    GetIn(car, player);
    player.GetOutVehicle();
    app.Advance(2600ms);
    EXPECT_GT(player.Owner().Position().x, 1);
    EXPECT_NEAR(player.Owner().Position().y, Street, 0.1f);
}

TEST_F(SeatsTest, WhoWantsADriversSeatDragsTheDriverOut) {
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true);
    auto& bot = MakePerson("Bot", false);
    GetIn(car, bot);
    EXPECT_TRUE(car._vehicle->isControlledByCarAi);

    player.GetInVehicle(&car);
    EXPECT_TRUE(car._seats[0].ForcedExiting());
    EXPECT_EQ(car._seats[0].Player(), &bot.Owner());
    EXPECT_FALSE(car._vehicle->isControlledByCarAi);
    app.Advance(4860ms);
    EXPECT_TRUE(bot.inVehicle());
    app.Advance(100ms);
    EXPECT_FALSE(bot.inVehicle());
    EXPECT_EQ(car._seats[0].Player(), &player.Owner());
    app.Advance(600ms);
    EXPECT_TRUE(car._seats[0].PlayerSitting());
    EXPECT_TRUE(car._vehicle->canDrive);
}

TEST_F(SeatsTest, InstantExitEndsWhateverIsGoingOn) {
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true);
    auto expectFree = [&](const char* when) {
        player.InstantExitVehicle();
        EXPECT_NE(car._seats[0].Player(), &player.Owner()) << when;
        auto place = player.Owner().Position() + Vector3{3, 0, 0};
        player.Owner().SetPosition(place);
        app.Advance(6s);
        EXPECT_FALSE(player.inVehicle()) << when;
        EXPECT_FALSE(car._seats[0].PlayerSitting()) << when;
        EXPECT_FALSE(car._vehicle->canDrive) << when;
        EXPECT_NEAR(player.Owner().Position().x, place.x, 0.01f) << when;
    };
    car.RequestEntering(0, player, false, false, false);
    expectFree("entering");
    GetIn(car, player);
    expectFree("seated");
    GetIn(car, player);
    car.RequestExiting(player, false);
    expectFree("leaving");
    auto& bot = MakePerson("Bot", false);
    GetIn(car, bot);
    player.GetInVehicle(&car);
    expectFree("dragging somebody out");
}

TEST_F(SeatsTest, WhoIsTakenOutOfAnOverturnedCarStandsUpright) {
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true);
    GetIn(car, player);
    car.Owner().SetPosition({0, 2, 0});
    car.Owner().SetRotation(Quaternion::FromEuler({0, 40, 160}));
    app.Advance(20ms);
    player.player()->Teleport({20, 0, 0});
    EXPECT_NEAR((player.Owner().Rotation() * Vector3{0, 1, 0}).y, 1, 1e-3f);
}

TEST_F(SeatsTest, ThePlayerOutlivesHisDriverVehicleAndCanBeTakenOutOfIt) {
    auto driver = &MakeMachine("Excavator", {0, 0.5f, 0});
    auto machine = &driver->Owner();
    auto& player = MakePerson("Player", true);
    app.Advance(40ms);
    player.GetInVehicle(driver);
    EXPECT_TRUE(driver->isDriverInside());
    player.player()->Teleport({20, 0, 0});
    app.Advance(1s);
    EXPECT_FALSE(driver->isDriverInside());
    EXPECT_FALSE(driver->playerDriver());
    EXPECT_NEAR(player.Owner().Position().x, 20, 0.1f);

    player.GetInVehicle(driver);
    machine->Destroy();
    app.Advance(40ms);
    ASSERT_FALSE(player.IsDestroyed()) << "who sat in it is no part of it";
    EXPECT_FALSE(player.inVehicle() || player.player()->isInsideVehicle());
}

TEST_F(SeatsTest, NobodyGetsIntoACarThatHeHasNotBought) {
    auto& car = MakeCar();
    auto& sign = MakeSign(car);
    MakePerson("Player", true);
    for (auto isBought : {false, true}) {
        car.isLockedNoBought = !isBought;
        sign.ChangeState(ButtonVehicle::ButtonState::GetIn);
        sign.OnClick();
        EXPECT_EQ(car.isPlayerInside(), isBought);
    }
}

TEST_F(SeatsTest, OnlyCarsHaveABrakePedal) {
    auto& machine = MakeMachine("Excavator", {0, 0.5f, 0});
    auto& player = MakePerson("Player", true);
    auto controls = World::Current().Create("Controls");
    auto pedal = World::Current().Create("Pedal", controls);
    controls->Add<SteeringWheel>()->brake = pedal;
    for (auto isInMachine : {true, false}) {
        controls->SetActive(false);
        isInMachine ? player.GetInVehicle(&machine) : player.GetOutVehicle();
        controls->SetActive(true);
        EXPECT_EQ(pedal->IsActive(), !isInMachine);
    }
}

TEST_F(SeatsTest, ThePlayerChangesMachinesWithinAFrameAsOftenAsHeLikes) {
    auto* from = &MakeMachine("Excavator", {0, 0.5f, 0});
    auto* to = &MakeMachine("Roller", {12, 0.5f, 0});
    auto& player = MakePerson("Player", true);
    auto capsule = player.Owner().Add<Collider>();
    player.GetInVehicle(from);  // before the machines' first frame
    for (int change = 0; change < 12; ++change) {
        from->DriverExit(player);
        EXPECT_FALSE(from->isDriverInside() || player.inVehicle());
        EXPECT_TRUE(capsule->IsEnabled()) << "that alone frees him";
        player.GetInVehicle(to);
        ASSERT_EQ(to->playerDriver(), player.player()) << change;
        std::swap(from, to);
        if (change % 3 == 0) app.Advance(std::chrono::seconds(change));
    }
    app.Advance(5s);
    EXPECT_FALSE(from->rigid->IsKinematic());
    EXPECT_TRUE(to->rigid->IsKinematic()) << "who is left freezes";
    EXPECT_TRUE(player.inVehicle() && PlayerInteraction::PlayerInVehicle() && !capsule->IsEnabled());
    player.GetOutVehicle();
    EXPECT_FALSE(player.inVehicle() || PlayerInteraction::PlayerInVehicle());
    EXPECT_TRUE(capsule->IsEnabled());
    EXPECT_GT((player.Owner().Position() - from->Owner().Position()).Length(), 2);
    GetIn(MakeCar(1, {0, 0.1f, 20}), player);
}

TEST_F(SeatsTest, WhoIsSeatedBeforeAMachinesFirstFrameIsNotFrozenWithIt) {
    auto& machine = MakeMachine("Roller", {0, 0.5f, 0});
    MakePerson("Player", true).GetInVehicle(&machine);
    app.Advance(5s);
    EXPECT_FALSE(machine.rigid->IsKinematic());
}

TEST_F(SeatsTest, WhoHasGoneIsOfferedNothingMoreWhereHeStood) {
    auto machine = Make("Roller", {0, 0, -12});
    auto zone = machine->Add<Collider>();
    zone->isZone = true;
    zone->size = {9, 4, 9};
    auto button = machine->Add<ButtonVehicle>();
    auto entrance = machine->Add<TriggerDriverEnterPoint>();
    entrance->buttonVehicle = button;
    entrance->driverLayerMask = Layers::All;
    machine->SetActive(true);
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true, {0, 1, -10});
    player.Owner().Add<Walker>();
    app.Advance(5s);  // he may wait as long as he likes
    EXPECT_EQ(button->buttonState, ButtonVehicle::ButtonState::GetIn);
    player.player()->Teleport({50, 1, 0});
    app.Advance(200ms);
    EXPECT_EQ(button->buttonState, ButtonVehicle::ButtonState::None);
    player.player()->Teleport({0, 1, -10});
    app.Advance(100ms);
    EXPECT_EQ(button->buttonState, ButtonVehicle::ButtonState::GetIn);
    GetIn(car, player);
    EXPECT_EQ(button->buttonState, ButtonVehicle::ButtonState::None);
}

TEST_F(SeatsTest, ACarThatBlowsUpWhileItsDriverIsDraggedOutHoldsNobody) {
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true);
    auto& bot = MakePerson("Bot", false);
    GetIn(car, bot);
    player.GetInVehicle(&car);
    app.Advance(1s);
    car.Find<VehicleHealth>()->DestroyVehicle();
    app.Advance(6s);
    EXPECT_FALSE(player.inVehicle() || car.isPlayerInside());
    EXPECT_FALSE(PlayerInteraction::PlayerInVehicle());
    EXPECT_FALSE(player._transformToStickTo());

    auto& other = MakeCar(1, {8, 0.1f, 0});
    GetIn(other, MakePerson("Other", false));
    player.GetInVehicle(&other);
    EXPECT_TRUE(IndicatorHintArrow::hideIndicator);
    other.Owner().Destroy();
    app.Advance(1s);
    player.InstantExitVehicle();
    EXPECT_FALSE(IndicatorHintArrow::hideIndicator);
}

TEST_F(SeatsTest, WhoIsSwitchedOffWithTheHandcuffsInHisHandsCanActAgainLater) {
    auto& player = MakePerson("Player", true);
    player.Handcuff(&MakePerson("Bot", false));
    EXPECT_TRUE(player.isPuttingHandcuff);
    player.Owner().SetActive(false);
    player.Owner().SetActive(true);
    app.Advance(10s);
    EXPECT_FALSE(player.isPuttingHandcuff);
}

TEST_F(SeatsTest, HandcuffsAreForWhomAMissionWaitsForAndNotForUseInCars) {
    auto& player = MakePerson("Player", true);
    player.Owner().Add<PlayerAI>();
    auto& passerBy = MakePerson("Passer-by", false, {0, 0, -7});
    auto& thief = MakePerson("Thief", false, {0, 0, -3});
    auto purse = Make("Purse", {});
    thief.HandcuffedEvent.calls.push_back({purse, {}, std::string(AuthoredCalls::SetActive), {true}});
    player.FindAndHandcuff();
    EXPECT_FALSE(passerBy.isHandcuffed || thief.isHandcuffed);

    thief.Owner().SetPosition({0, 0, -10});
    auto& car = MakeCar();
    GetIn(car, player);
    player.Owner().SetPosition({0, 0, -8});
    player.FindAndHandcuff();
    EXPECT_FALSE(thief.isHandcuffed);
    player.InstantExitVehicle();
    player.Owner().SetPosition({0, 0, -8});
    player.FindAndHandcuff();
    EXPECT_TRUE(thief.isHandcuffed);
    EXPECT_TRUE(purse->IsActive()) << "the mission goes on";
    EXPECT_FALSE(passerBy.isHandcuffed);
}

TEST_F(SeatsTest, NobodyIsHandcuffedWhileHeLies) {
    auto& player = MakePerson("Player", true);
    auto& near = MakePerson("Near", false, {0, 0, -7});
    auto& further = MakePerson("Further", false, {0, 0, -6});
    for (auto each : {&player, &near, &further}) {
        each->Owner().Add<Collider>();
        each->Owner().Add<PlayerAI>()->allyGroupID = each == &player ? 1 : 2;
    }
    near.health->FallFromVehicle(1, {});
    player.FindAndHandcuff();
    EXPECT_FALSE(near.isHandcuffed);
    EXPECT_TRUE(further.isHandcuffed);
}

TEST_F(SeatsTest, WhoHasNobodyToHandcuffIsTold) {
    auto& player = MakePerson("Player", true);
    player.Owner().Add<PlayerAI>();
    auto& input = *World::Current().Create("Input")->Add<GameInput>();
    int remarks = 0;
    ScopedConnection heard = Remark::OnRemark.Add([&](auto&) { ++remarks; });
    auto strike = [&] {
        input.ChangeHandcuffInput(true);
        app.Advance(100ms);
        input.ChangeHandcuffInput(false);
    };
    strike();
    EXPECT_EQ(remarks, 1);
    auto& thief = MakePerson("Thief", false, player.Owner().Position() + Vector3{0, 0, 1});
    thief.HandcuffedEvent.calls.push_back(
        {Make("Purse", {}), {}, std::string(AuthoredCalls::SetActive), {true}});
    strike();
    EXPECT_TRUE(thief.isHandcuffed);
    strike();  // no effect: his hands are still busy
    EXPECT_EQ(remarks, 1);
}

TEST_F(SeatsTest, DoorsCloseBehindPeopleAndWaitForWhoDragsADriverOut) {
    auto& car = MakeCar();
    auto& seat = car._seats[0];
    seat.Door = Point("door", {-0.9f, 0.5f, 0}, &car.Owner());
    seat.DoorOpened = Quaternion::FromEuler({0, 70, 0});
    auto turned = [&] { return seat.Door->LocalRotation().ToEuler().y; };
    auto& player = MakePerson("Player", true);
    auto& bot = MakePerson("Bot", false);
    car.RequestEntering(0, bot, false, false, false);
    app.Advance(450ms);
    EXPECT_NEAR(turned(), 70, 0.1f);
    app.Advance(700ms);
    EXPECT_NEAR(turned(), 0, 0.1f);

    player.GetInVehicle(&car);
    app.Advance(4800ms);
    EXPECT_NEAR(turned(), 70, 0.1f);
    app.Advance(1s);
    EXPECT_NEAR(turned(), 0, 0.1f);

    player.GetOutVehicle();
    app.Advance(1500ms);
    EXPECT_NEAR(turned(), 70, 0.1f);
    app.Advance(750ms);
    EXPECT_NEAR(turned(), 0, 0.1f) << "before he has quite left";
}

TEST_F(SeatsTest, WhoseVehicleIsRemovedStandsOutside) {
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true);
    auto& bot = MakePerson("Bot", false);
    auto arrow = Point("arrow", {0, 2, 0}, &player.Owner())->Add<IndicatorHintArrow>();
    player.player()->hintArrow = arrow;
    Point("indicator hint arrow anchor", {0, 3, 0}, &car.Owner());
    GetIn(car, player);
    EXPECT_NEAR(arrow->Owner().Position().y, car.Owner().Position().y + 3, 0.01f);
    GetIn(car, bot, 1);
    EXPECT_FALSE(car._vehicle->isControlledByCarAi) << "a passenger doesn't drive";
    car.Owner().SetActive(false);
    app.Advance(40ms);
    EXPECT_FALSE(player.inVehicle() || bot.inVehicle()) << "switched off";
    car.Owner().SetActive(true);
    GetIn(car, player);
    GetIn(car, bot, 1);
    car.Owner().Destroy();
    app.Advance(40ms);
    EXPECT_FALSE(player.inVehicle() || bot.inVehicle());
    ASSERT_TRUE(player.player()->hintArrow) << "it shows him the way on foot, too";
    EXPECT_TRUE(arrow->playerView);
    EXPECT_FALSE(PlayerInteraction::PlayerInVehicle());
}

TEST_F(SeatsTest, WhoStepsOutOfASlowCarBrakesIt) {
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true);
    GetIn(car, player);
    auto controls = World::Current().Create("Controls")->Add<GameInput>();
    controls->gear = 1;
    controls->isSteeringWheelHold = true;
    auto controller = car.Find<CarController>();
    for (int i = 0; i < 100 && controller->currentSpeed < 10; ++i) app.Advance(20ms);
    player.GetOutVehicle();
    app.Advance(1s);
    EXPECT_LT(car.Find<Body>()->Velocity().Length(), 0.5f);
}

TEST_F(SeatsTest, TheTrafficDrivesOnWithACleanCopyOfWhatIsTaken) {
    auto traffic = Make("Traffic car", {30, 0, 0});
    traffic->Add<TrafficCar>();
    auto& hidden = MakeCar(2, {}, traffic);
    auto zone = Make("zone", {}, traffic);
    auto enter = zone->Add<VehicleEnter>();
    zone->SetActive(true);
    auto sign = Make("button", {0, 2, 0}, traffic);
    auto button = sign->Add<ButtonVehicle>();
    sign->SetActive(true);
    World::Current().Create("Traffic")->Add<TrafficController>();
    traffic->SetActive(true);
    auto& player = MakePerson("Player", true);
    ASSERT_EQ(enter->VehicleSync.Get(), &hidden);

    player.GetInVehicle(&hidden);
    EXPECT_TRUE(hidden.Owner().IsActive());
    EXPECT_EQ(hidden.Owner().Parent(), nullptr);
    EXPECT_FALSE(traffic->IsActive());
    auto successor = enter->VehicleSync.Get();
    ASSERT_NE(successor, &hidden);
    EXPECT_EQ(button->vehicleSync.Get(), successor);
    EXPECT_NE(hidden.buttonVehicle.Get(), button);
    EXPECT_EQ(successor->Owner().Parent(), traffic);
    EXPECT_FALSE(successor->isInitalized || successor->isPlayerInside() || successor->wasUsed);
    EXPECT_FALSE(successor->_seats[0].Player());
    EXPECT_EQ(successor->Owner().FindChild("Radio"), nullptr);
}

TEST_F(SeatsTest, WhoStandsBesideACarSeesItsButtonAsSoonAsATutorialAllowsIt) {
    auto& car = MakeCar();
    auto button = &MakeSign(car);
    auto& player = MakePerson("Player", true, {-2, 0, 0});
    player.Owner().Add<Collider>()->center = {0, 1, 0};
    ButtonVehicle::forceHideGetInButton = true;
    Player::Instance = player.player();
    World::Current().Create("Input")->Add<GameInput>();
    auto screen = World::Current().Create("Screen");
    screen->Add<Canvas>();
    screen->Add<Raycaster>();
    auto knob = World::Current().Create("Knob", screen);
    knob->Add<Image>();
    World::Current().Create("Keys")->Add<KeyboardControls>()->stick = knob->Add<UIVirtualJoystick>();
    auto pressKey = [&] {
        app.Advance(100ms);
        Input::Current().Tap(Key::E);
        app.Advance(100ms);
    };
    pressKey();
    EXPECT_FALSE(button->getInButton->IsActiveSelf() || car.GetSeatIDPlayer(player) >= 0);
    ButtonVehicle::forceHideGetInButton = false;
    for (auto isPaused : {false, true, false}) {
        GameState::IsGamePaused = isPaused;
        app.Advance(100ms);
        EXPECT_EQ(button->getInButton->IsActiveSelf(), !isPaused);
    }
    pressKey();
    EXPECT_EQ(car.GetSeatIDPlayer(player), 0);
}

// The key's letter shows at the car that would open, and never at one that drives past.
TEST_F(SeatsTest, OfTwoCarsTheNearerOneThatStandsOffersItself) {
    auto &left = MakeCar(), &right = MakeCar(1, {5, 0.1f, 0});
    ButtonVehicle* signs[] = {&MakeSign(left), &MakeSign(right)};
    auto& player = MakePerson("Player", true);
    player.Owner().Add<Collider>()->center = {0, 1, 0};
    auto offered = [&](float x, float speedOfRight) {
        player.player()->Teleport({x, 0, 0});
        for (int i = 0; i < 10; ++i) {
            right.Owner().SetPosition({5, 0.1f, 0});
            right._rigidBody->SetVelocity({0, 0, speedOfRight});
            app.Advance(20ms);
        }
        std::string found;
        for (auto sign : signs) found += sign->getInButton->IsActiveSelf() ? "x" : "-";
        return found;
    };
    EXPECT_EQ(offered(2.2f, 0), "x-");
    EXPECT_EQ(offered(2.6f, 0), "x-") << "they don't take turns";
    EXPECT_EQ(offered(3.2f, 0), "-x");
    EXPECT_EQ(offered(3.2f, 8), "x-");
}

TEST_F(SeatsTest, NobodyTakesASeatThatAHiddenVehicleHasNotGot) {
    auto traffic = Make("Traffic car", {30, 0, 0});
    auto& hidden = MakeCar(2, {}, traffic);
    hidden._seats[1].SeatPoint->SetName("seat_fr");
    auto look = hidden.Owner().Add<ModelView>();
    look->model = std::make_shared<Model>();
    look->model->parts.resize(1);
    look->model->parts[0].name = "seat";
    hidden.Owner().Add<VehicleFit>();
    traffic->SetActive(true);
    auto& player = MakePerson("Player", true);
    hidden.RequestEntering(1, player, false, false, false);
    EXPECT_FALSE(player.inVehicle() || hidden.wasUsed || hidden.isPlayerInside());
}

TEST_F(SeatsTest, WhoWantsACarOutOfTheTrafficDragsItsDriverOut) {
    auto traffic = Make("Traffic car", {30, 0, 0});
    auto& hidden = MakeCar(1, {}, traffic);
    auto& bot = MakePerson("Bot", false, {0, 0, -20});
    bot.Owner().SetActive(false);
    traffic->Add<TrafficCar>()->driver = &bot.Owner();
    World::Current().Create("Traffic")->Add<TrafficController>();
    traffic->SetActive(true);
    auto& player = MakePerson("Player", true);
    player.GetInVehicle(&hidden);
    auto driver = hidden._seats[0].Player();
    ASSERT_TRUE(driver);
    EXPECT_NE(driver, &player.Owner());
    EXPECT_TRUE(hidden._seats[0].ForcedExiting());
    app.Advance(5600ms);
    EXPECT_EQ(hidden._seats[0].Player(), &player.Owner());
    EXPECT_TRUE(hidden._vehicle->canDrive);
    EXPECT_FALSE(driver->Find<PlayerInteraction>()->inVehicle());
}

TEST_F(SeatsTest, WhoIsShotAtInTheTrafficStopsAndGetsOut) {
    auto traffic = Make("Traffic car", {30, 0, 0});
    auto& hidden = MakeCar(1, {}, traffic);
    auto& bot = MakePerson("Bot", false, {0, 0, -20});
    bot.Owner().SetActive(false);
    traffic->Add<TrafficCar>()->driver = &bot.Owner();
    auto controller = World::Current().Create("Traffic")->Add<TrafficController>();
    controller->lanes.resize(1);
    controller->lanes[0].points = {{30, 0, 0}, {30, 0, 90}};
    traffic->SetActive(true);
    traffic->Find<TrafficCar>()->Drive(*controller, 0, 0);
    auto health = VehicleHealth::Harmed(*traffic);
    ASSERT_EQ(health, hidden.Find<VehicleHealth>());
    hidden.Find<Body>()->SetVelocity({0, 0, 12});
    auto driver = hidden._seats[0].Occupant();
    ASSERT_TRUE(driver);
    app.Advance(500ms);
    EXPECT_TRUE(driver->inVehicle()) << "he doesn't step out of a car that drives";
    app.Advance(6s);
    EXPECT_FALSE(driver->inVehicle());
    EXPECT_LT(hidden.Find<Body>()->Velocity().Length(), 0.5f);
}

/// A simple model of the seats: who has which seat, and until when somebody is getting in or out.
class PlainSeats {
public:
    static constexpr float Entering = 0.9f, Shortened = 0.4f, KickOut = 0.7f;
    enum class State { Free, Entering, Seated, Leaving };
    struct PlainSeat {
        State state = State::Free;
        int person = -1;
        float until = 0;
    };
    explicit PlainSeats(size_t count) : seats(count) {}

    void Enter(int person, size_t seat) {
        auto isPlayer = person == 0;
        if (seat != 0 && hasBot && isPlayer) return;
        hasBot |= !isPlayer;
        if (Holds(person)) return;
        auto& at = seats[seat];
        if (at.state == State::Free) {
            at = {State::Entering, person, now + Entering};
        } else if (seat == 0 && at.state == State::Seated) {
            if (at.person != 0) hasBot = false;
            at = {State::Leaving, at.person, now + KickOut};
            thieves.push_back({person, now + KickOut});
        }
    }
    void Leave(int person) {
        for (auto& seat : seats) {
            if (seat.person != person || seat.state != State::Seated) continue;
            seat = {State::Leaving, person, now + Entering};
            if (person != 0) hasBot = false;
        }
    }
    void Vanish(int person) {
        for (auto& seat : seats) {
            if (seat.person == person) seat = {};
        }
        std::erase_if(thieves, [&](auto& thief) { return thief.person == person; });
    }
    void Pass(float seconds) {
        now += seconds;
        for (auto& seat : seats) {
            if (now <= seat.until) continue;
            if (seat.state == State::Entering) seat.state = State::Seated;
            if (seat.state == State::Leaving) seat = {};
        }
        for (auto& [person, until] : std::vector(thieves)) {
            if (now <= until) continue;
            std::erase_if(thieves, [&](auto& thief) { return thief.person == person; });
            auto wasFree = seats[0].state == State::Free;
            Enter(person, 0);
            if (wasFree) seats[0].until = until + Shortened;
        }
    }
    bool Holds(int person) const {
        return std::ranges::any_of(seats, [&](auto& seat) { return seat.person == person; });
    }
    bool IsBusy(int person) const {
        return std::ranges::any_of(thieves, [&](auto& thief) { return thief.person == person; });
    }

    std::vector<PlainSeat> seats;

private:
    float now = 0;
    bool hasBot = false;
    struct Thief {
        int person;
        float until;
    };
    std::vector<Thief> thieves;
};

TEST_F(SeatsTest, RandomWishesLeaveEverySeatAsAPlainAccountSays) {
    constexpr size_t Seats = 3;
    constexpr int People = 4, Steps = 1500;
    auto& car = MakeCar(Seats);
    car.EnterAnimationDuration = PlainSeats::Entering;
    car.EnterAnimationShortenedDuration = PlainSeats::Shortened;
    car.KickOutAnimationDuration = PlainSeats::KickOut;
    std::vector<PlayerInteraction*> people;
    for (int i = 0; i < People; ++i) people.push_back(&MakePerson("Person", i == 0, {float(i), 0, -8}));
    PlainSeats plain(Seats);
    std::mt19937 chance(7);
    for (int step = 0; step < Steps; ++step) {
        auto person = static_cast<int>(chance() % People);
        auto wish = chance() % 10;
        auto seat = chance() % 2 ? 0 : chance() % Seats;
        if (wish == 0) {
            people[size_t(person)]->InstantExitVehicle();
            plain.Vanish(person);
        } else if (plain.IsBusy(person)) {
            continue;  // this person is already busy
        } else if (wish < 4) {
            car.RequestExiting(*people[size_t(person)], false);
            plain.Leave(person);
        } else {
            car.RequestEntering(static_cast<int>(seat), *people[size_t(person)], false, false, false);
            plain.Enter(person, seat);
        }
        app.Advance(200ms);
        plain.Pass(0.2f);
        for (size_t i = 0; i < Seats; ++i) {
            auto& expected = plain.seats[i];
            auto who = expected.person < 0 ? nullptr : &people[size_t(expected.person)]->Owner();
            ASSERT_EQ(car._seats[i].Player(), who) << "seat " << i << ", step " << step;
            ASSERT_EQ(car._seats[i].PlayerSitting(), expected.state == PlainSeats::State::Seated) << step;
        }
        for (int i = 0; i < People; ++i) {
            if (plain.Holds(i) || plain.IsBusy(i)) continue;
            ASSERT_FALSE(people[size_t(i)]->inVehicle()) << step;
        }
    }
}

}  // namespace
}  // namespace Game
