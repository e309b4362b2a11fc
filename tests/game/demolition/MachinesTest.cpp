#include <random>

#include "game/demolition/CompactorVehicleController.h"
#include "game/demolition/DemolitionConstructionManager.h"
#include "game/demolition/DemolitionRigidbodyController.h"
#include "game/demolition/DemolitionVehicleController.h"
#include "game/demolition/TriggerInGameButton.h"
#include "game/missions/MissionController.h"
#include "game/money/Balances.h"
#include "game/shell/hud/GameplayUserInterface.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/stores/StoreWindow.h"
#include "game/shell/stores/UIVehicleItem.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/Bumper.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/TowTruck.h"
#include "game/world/vehicles/VehicleController.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "game/world/vehicles/VehicleStats.h"
#include "platform/physics/Wheel.h"
#include "tests/game/demolition/DemolitionTest.h"

namespace Game {
namespace {

class MachinesTest : public DemolitionTest {
protected:
    static SceneObject& MakeMachine(const std::string& name, const Vector3& place) {
        auto object = Make(name, place);
        auto body = object->Add<Body>();
        body->hasWeight = false;
        object->Add<Collider>();
        object->Add<VehicleStats>();
        object->Add<VehicleDriver>();
        return *object;
    }
    TriggerInGameButton& MakePad(SceneObject& machine, const std::string& type) {
        auto object = Make("Pad", {0, 0, 5}, &machine);
        auto zone = object->Add<Collider>();
        zone->isZone = true;
        zone->size = {2, 3, 2};
        auto pad = object->Add<TriggerInGameButton>();
        pad->buttonType = type;
        object->SetActive(true);
        return *pad;
    }
    PlayerInteraction& MakePlayer(const Vector3& place) {
        auto object = Make("Hero", place);
        object->Add<Collider>();
        auto body = object->Add<Body>();
        body->hasWeight = false;
        object->Add<Health>();
        auto interaction = object->Add<PlayerInteraction>();
        auto player = object->Add<Player>();
        player->isPlayer = true;
        player->playerInteraction = interaction;
        object->SetActive(true);
        Player::Instance = player;
        return *interaction;
    }
    CarStoreWindow& MakeStore(const std::string& machine, int32_t price) {
        auto& store = MakeWindow<CarStoreWindow>("Vehicles");
        CarStoreWindow::VehicleParameter vehicle;
        vehicle.name = vehicle.templateName = machine;
        vehicle.price = price;
        vehicle.allowPartialPayment = true;
        store.vehicles.push_back(vehicle);
        return store;
    }
};

TEST_F(MachinesTest, TheFasterAMachineTheMoreItBreaks) {
    auto& house = MakeHouse(1);
    Start(house);
    auto& machine = *Make("Bulldozer", {40, 0, 0});
    auto body = machine.Add<Body>();
    body->hasWeight = false;
    auto breaker = machine.Add<DemolitionVehicleController>();
    breaker->baseDps = 1;
    machine.SetActive(true);
    auto& slice = *house.demolitionChunks[0];
    auto hit = [&, stone = size_t{9}](float speed) mutable {
        app.Advance(200ms);
        body->SetVelocity({speed, 0, 0});
        auto before = slice.currentDurability;
        // Hits of the same stone count once.
        for (int i = 0; i < 3; ++i) breaker->Collision(slice.demolitionParts[stone]->Owner());
        --stone;
        return before - slice.currentDurability;
    };
    EXPECT_NEAR(hit(0), 0.02f, 1e-5f);
    EXPECT_NEAR(hit(20), 0.1f, 1e-5f);  // at most five times the damage
}

/// The machine can't move, and its driver tries both directions.
TEST_F(MachinesTest, AMachineIsTowedOnlyWhenNothingFallsAnyMore) {
    auto& house = MakeHouse(1, 40);
    Start(house);
    auto& machine = *Make("Bulldozer", {40, 0, 0});
    machine.Add<Body>()->SetKinematic(true);
    machine.Add<Bumper>();
    machine.Add<TowTruck>();
    auto breaker = machine.Add<DemolitionVehicleController>();
    breaker->baseDps = 1.8f;
    auto hub = Make("hub", {}, &machine);
    auto wheel = hub->Add<Wheel>();
    hub->SetActive(true);
    machine.SetActive(true);
    for (auto isDemolishing : {true, false}) {
        SCOPED_TRACE(isDemolishing);
        auto start = machine.Position();
        for (int second = 0; second < 8; ++second) {
            wheel->motor = second % 2 == 0 ? 100.0f : -100.0f;
            auto& stones = house.demolitionParts;
            auto top =
                std::find_if(stones.rbegin(), stones.rend(), [](auto& part) { return part->IsStanding(); });
            if (isDemolishing) breaker->Collision((*top)->Owner());
            app.Advance(1s);
        }
        EXPECT_EQ(machine.Position() == start, isDemolishing);
    }
}

/// The driver of a bus waits at a wall and taps the pedals now and then. Later he pushes against the wall for
/// some seconds, then backs off uphill, which takes 1.5 seconds for the first metre.
TEST_F(MachinesTest, WhoWaitsAndBacksOffIsNotTowed) {
    auto& bus = *Make("Bus");
    bus.Add<Body>()->SetKinematic(true);
    bus.Add<Bumper>();
    bus.Add<TowTruck>();
    auto hub = Make("hub", {}, &bus);
    auto wheel = hub->Add<Wheel>();
    hub->SetActive(true);
    bus.SetActive(true);
    for (int i = 0; i < 40; ++i) {
        wheel->motor = i % 2 == 0 ? 100.0f : -100.0f;
        app.Advance(500ms);
        wheel->motor = 0;
        app.Advance(1500ms);
        ASSERT_EQ(bus.Position(), Vector3()) << "towed after " << i << " taps";
    }
    wheel->motor = 100;
    app.Advance(6s);
    wheel->motor = -100;
    for (float seconds = 0; seconds < 3; seconds += 0.1f) {
        Vector3 place{0, 0, -0.45f * seconds * seconds};
        bus.SetPosition(place);
        app.Advance(100ms);
        ASSERT_EQ(bus.Position(), place) << "towed after " << seconds << " s";
    }
}

/// The driver rolls up, then taps the pedals for 20 seconds, ahead and back in turn.
TEST_F(MachinesTest, WhoTapsThePedalsIsTowedOnlyIfHeIsWedged) {
    struct Case {
        const char* name;
        float speed;               // m/s
        std::vector<float> walls;  // metres ahead of the vehicle's middle
        bool isTowed;
    };
    for (auto& [name, speed, walls, isTowed] :
         {Case{"something below holds it", 0, {}, true}, Case{"between walls", 1, {4, -4}, true},
          Case{"with room", 1, {}, false}, Case{"at a wall, with room behind", 1, {4}, false}}) {
        SCOPED_TRACE(name);
        auto& van = *Make("Van", {0, 10, 0});
        auto body = van.Add<Body>();
        body->hasWeight = false;
        van.Add<Collider>()->size = {2, 2, 5};
        van.Add<Bumper>();
        van.Add<TowTruck>();
        auto hub = Make("hub", {}, &van);
        auto wheel = hub->Add<Wheel>();
        hub->SetActive(true);
        van.SetActive(true);
        std::vector<Ref<SceneObject>> things{&van};
        for (auto ahead : walls) {
            things.push_back(Make("Wall", {0, 11, ahead}));
            things.back()->Add<Collider>()->size = {9, 4, 1};
            things.back()->SetActive(true);
        }
        auto wasTowed = false;
        auto pass = [&](float seconds, float way, float speed) {
            wheel->motor = 100 * way;
            for (; seconds > 0.01f; seconds -= 0.02f) {
                body->SetVelocity({0, 0, speed * way});
                app.Advance(20ms);
                wasTowed |= van.Position().y > 10.1f;
            }
        };
        pass(0.6f, 1, 1);
        for (int taps = 0; taps < 33; ++taps) {
            pass(0.3f, taps % 2 == 0 ? -1 : 1, speed);
            pass(0.3f, 0, 0);
        }
        EXPECT_EQ(wasTowed, isTowed);
        for (auto& thing : things) thing->DestroyNow();
    }
}

TEST_F(MachinesTest, WhoOnlyLoadsBesideAMachineStaysInHisTruck) {
    auto& loader = MakeMachine("Loader", {0, 0, -5});
    MakePad(loader, "get in vehicle");
    loader.SetActive(true);
    auto& truck = MakeMachine("Truck", {0, 0.5f, 0});
    auto cargo = truck.Add<TransportingVehicleController>();
    truck.SetActive(true);
    auto& player = MakePlayer({30, 0, 0});
    app.Advance(100ms);
    player.GetInVehicle(truck.Find<VehicleDriver>());
    app.Advance(500ms);
    cargo->LoadCargo(CargoType::Rubble, 4);
    for (int i = 0; i < 200; ++i) app.Advance(20ms);
    EXPECT_TRUE(truck.Find<VehicleDriver>()->isDriverInside());
    EXPECT_EQ(GameplayUserInterface::GetInVehicleProgressValue, 0) << "a rest would hang over him";
    truck.SetPosition({30, 0.5f, 0});
    app.Advance(1200ms);
    truck.SetPosition({0, 0.5f, 0});
    for (int i = 0; i < 200; ++i) app.Advance(20ms);
    EXPECT_TRUE(loader.Find<VehicleDriver>()->isDriverInside()) << "he came for it";
    EXPECT_EQ(cargo->cargoLoadedSize, 4);
}

/// A bulldozer that can't move, and a stone that has come loose before it.
class JammedMachineTest : public MachinesTest {
protected:
    JammedMachineTest() {
        auto& house = MakeHouse(1);
        Start(house);
        slice = house.demolitionChunks[0];
        slice->demolitionParts[0]->Free();
        stone = slice->demolitionParts[0]->Find<Collider>();
        auto& machine = *Make("Bulldozer", {40, 0, 0});
        machine.Add<Body>()->SetKinematic(true);
        engine = machine.Add<VehicleController>();
        breaker = machine.Add<DemolitionVehicleController>();
        machine.SetActive(true);
    }
    void Touch(int steps) {
        for (int i = 0; i < steps; ++i) {
            app.Advance(20ms);
            breaker->OnTouching(*stone);
        }
    }

    Ref<DemolitionBuildingChunk> slice;
    Ref<Collider> stone;
    Ref<VehicleController> engine;
    Ref<DemolitionVehicleController> breaker;
};

TEST_F(JammedMachineTest, LooseStonesHoldItNotForGood) {
    Touch(60);
    EXPECT_TRUE(stone->IsActive()) << "nobody wanted to move";
    engine->input.brakes = 1;
    Touch(20);
    EXPECT_TRUE(stone->IsActive());
    Touch(40);
    EXPECT_FALSE(stone->IsActive());
}

TEST_F(JammedMachineTest, PressesStonesThroughAWall) {
    auto left = slice->currentDurability;
    for (auto isPushing : {false, true}) {
        engine->input.brakes = isPushing;
        Touch(20);
        EXPECT_EQ(slice->currentDurability < left, isPushing);
    }
}

TEST_F(MachinesTest, ATouchedStructureComesLooseAloneOnce) {
    auto make = [&](float x) {
        auto object = Make("Fence", {x, 0.5f, 0});
        object->Add<Collider>();
        auto fence = object->Add<DemolitionRigidbodyController>();
        object->SetActive(true);
        return fence;
    };
    auto fence = make(0), next = make(1);
    app.Advance(20ms);
    ASSERT_EQ(fence->relatedKinematics.size(), 1u);
    fence->ActivateRigidBody(1, true, false);
    EXPECT_FALSE(fence->IsHeld());
    EXPECT_TRUE(next->IsHeld());
    fence->CheckFreeNeighbors();
    EXPECT_FALSE(next->IsHeld()) << "nothing else held it";
}

TEST_F(MachinesTest, ARoadIsFlatOnceTheRollerWentFarEnough) {
    auto& road = MakeStation<CompactorVehicleController>("Road", {0, 0, 0});
    road.Find<Collider>()->size = {10, 6, 60};
    road.distanceCompactorTarget = 20;
    road.IsActivated() = true;
    Start(road);
    auto& roller = *Make("Roller", {0, 1, -29});
    roller.Add<Body>()->SetKinematic(true);
    roller.Add<Collider>();
    roller.SetActive(true);
    auto drive = [&](float metres) {
        for (float way = 0; way < metres; way += 0.5f) {
            roller.SetPosition(roller.Position() + Vector3{0, 0, 0.5f});
            app.Advance(20ms);
        }
    };
    drive(8);
    EXPECT_EQ(road.distanceCompactor, 0);  // other vehicles don't count
    roller.Add<VehicleCompactor>();
    drive(10);
    EXPECT_NEAR(road.GetMissionProgress("roadroller"), 0.5f, 0.06f);
    roller.SetPosition({0, 1, 20});  // a jump doesn't count as rolling
    drive(8);
    EXPECT_LT(road.GetMissionProgress("roadroller"), 1);
    roller.SetPosition({0, 1, -20});
    drive(8);
    EXPECT_TRUE(road.IsCompleted());
    EXPECT_FALSE(road.IsActivated()) << "it would be there again after the next start";
    EXPECT_EQ(road.GetMissionProgress("roadroller"), 1);
    app.Advance(10100ms);
    EXPECT_FALSE(road.Owner().IsActive());
}

TEST_F(MachinesTest, StandingOnAPadForThreeSecondsIsGettingIn) {
    auto& first = MakeMachine("Loader", {0, 1, 0});
    auto& second = MakeMachine("Truck", {20, 1, 0});
    for (auto machine : {&first, &second}) {
        MakePad(*machine, "get in vehicle");
        machine->SetActive(true);
    }
    auto& player = MakePlayer({0, 1, 5});
    app.Advance(2900ms);
    EXPECT_FALSE(player.inVehicle());
    EXPECT_GT(GameplayUserInterface::GetInVehicleProgressValue, 0.9f);
    app.Advance(300ms);
    ASSERT_EQ(player._myVehicleDriver(), first.Find<VehicleDriver>());
    app.Advance(2s);
    first.SetPosition({18, 1, 5});  // drives slowly across the other machine's pad
    for (int i = 0; i < 200; ++i) {
        first.Find<Body>()->SetVelocity({0.8f, 0, 0});
        app.Advance(20ms);
    }
    EXPECT_EQ(player._myVehicleDriver(), first.Find<VehicleDriver>());
    first.Find<Body>()->SetVelocity({});
    first.SetPosition({20, 1, 5});
    app.Advance(3300ms);
    EXPECT_EQ(player._myVehicleDriver(), second.Find<VehicleDriver>());
    EXPECT_NEAR(first.Position().x, 0, 0.1f);
}

/// The same holds for a player who gets in by key.
TEST_F(MachinesTest, WhoLosesThePadBelowHisFeetBeginsAnew) {
    auto& machine = MakeMachine("Loader", {0, 1, 0});
    auto& pad = MakePad(machine, "get in vehicle");
    machine.SetActive(true);
    MakePlayer({0, 1, 5});
    app.Advance(1s);
    EXPECT_GT(GameplayUserInterface::GetInVehicleProgressValue, 0.2f);
    pad.Owner().SetActive(false);
    EXPECT_EQ(GameplayUserInterface::GetInVehicleProgressValue, 0);
}

TEST_F(MachinesTest, AMachineIsPaidLittleByLittle) {
    auto& machine = MakeMachine("Excavator", {0, 1, 0});
    auto& pad = MakePad(machine, "buy button");
    machine.SetActive(true);
    auto& store = MakeStore("Excavator", 3000);
    auto& game = MakeWindow<GameplayWindow>("Gameplay");
    game.Show();
    app.Advance(1s);
    ASSERT_TRUE(game.IsFocused());
    Balances::MoneyAmount = 2507;
    pad.BuyVehicle();
    EXPECT_EQ(store.vehicles[0].RemainingPrice(), 2990);
    EXPECT_EQ(Balances::MoneyAmount, 2497);
    auto& window = MakeWindow<StoreWindow>("Money");
    window.Show();
    app.Advance(1s);
    pad.BuyVehicle();
    EXPECT_EQ(Balances::MoneyAmount, 2497) << "the player can't see that he pays";
    window.Hide();
    app.Advance(1s);
    for (int i = 0; i < 250; ++i) pad.BuyVehicle();
    EXPECT_EQ(store.vehicles[0].RemainingPrice(), 493);
    Balances::MoneyAmount = 1000;
    for (int i = 0; i < 60; ++i) pad.BuyVehicle();
    EXPECT_TRUE(store.vehicles[0].IsBought());
    EXPECT_EQ(Balances::MoneyAmount, 507);
}

TEST_F(MachinesTest, OnlyWhoStopsOnAPadPays) {
    auto& machine = MakeMachine("Excavator", {0, 1, 0});
    MakePad(machine, "buy button");
    machine.SetActive(true);
    MakeStore("Excavator", 3000);
    MakeWindow<GameplayWindow>("Gameplay").Show();
    auto& truck = MakeMachine("Truck", {-4, 1, 5});
    truck.SetActive(true);
    auto& player = MakePlayer({30, 1, 0});
    app.Advance(1s);
    player.GetInVehicle(truck.Find<VehicleDriver>());
    Balances::MoneyAmount = 1000;
    for (int i = 0; i < 100; ++i) {
        truck.Find<Body>()->SetVelocity({4, 0, 0});
        app.Advance(20ms);
    }
    EXPECT_GT(truck.Position().x, 3) << "it got past";
    EXPECT_EQ(Balances::MoneyAmount, 1000);
    truck.Find<Body>()->SetVelocity({});
    truck.SetPosition({0, 1, 5});
    app.Advance(900ms);
    EXPECT_EQ(Balances::MoneyAmount, 1000) << "he may only turn there";
    app.Advance(1s);
    EXPECT_LT(Balances::MoneyAmount, 1000);
}

TEST_F(MachinesTest, WhoHasNoMoneyIsLedToTheStore) {
    auto& machine = MakeMachine("Excavator", {0, 1, 0});
    auto& pad = MakePad(machine, "buy button");
    machine.SetActive(true);
    auto& vehicle = MakeStore("Excavator", 3000).vehicles[0];
    auto& money = MakeWindow<StoreWindow>("Money");
    MakeWindow<GameplayWindow>("Gameplay").Show();
    app.Advance(1s);
    auto stay = [&](int steps) {
        for (int i = 0; i < steps; ++i) pad.BuyVehicle();
        app.Advance(1s);
        return money.IsVisible();
    };
    EXPECT_FALSE(stay(149));
    EXPECT_TRUE(stay(2));
    EXPECT_EQ(vehicle.RemainingPrice(), 3000);
}

TEST_F(MachinesTest, APadWithoutAStoreSellsNothing) {
    auto& machine = MakeMachine("Excavator", {0, 1, 0});
    auto& pad = MakePad(machine, "buy button");
    machine.SetActive(true);
    MakeWindow<GameplayWindow>("Gameplay").Show();
    app.Advance(1s);
    Balances::MoneyAmount = 500;
    pad.BuyVehicle();
    EXPECT_EQ(Balances::MoneyAmount, 500);
}

TEST_F(MachinesTest, APadTakesNothingForWhatIsSoldOnlyAsAWhole) {
    auto& machine = MakeMachine("Excavator", {0, 1, 0});
    auto& pad = MakePad(machine, "buy button");
    machine.SetActive(true);
    MakeStore("Excavator", 3000).vehicles[0].allowPartialPayment = false;
    MakeWindow<GameplayWindow>("Gameplay").Show();
    app.Advance(1s);
    Balances::MoneyAmount = 500;
    pad.BuyVehicle();
    EXPECT_EQ(Balances::MoneyAmount, 500);
}

TEST_F(MachinesTest, TheBulldozerIsPointedOutOnceWithSomeMoney) {
    MakeStore("Bulldozer Caterpillar", 300);
    auto object = Make("Manager");
    auto manager = object->Add<DemolitionConstructionManager>();
    Ref<SceneObject> pointer = Make("Pointer"), first = Make("First");
    manager->getInCaterpillarBulldozerTutorial = {pointer};
    manager->getInSkidSteerTutorial = first;
    object->SetActive(true);
    EXPECT_TRUE(first->IsActive());
    auto& game = MakeWindow<GameplayWindow>("Gameplay");
    MissionController::CurrentMission = 2;
    game.Show();
    app.Advance(1s);
    EXPECT_FALSE(pointer->IsActive());
    MissionController::CurrentMission = 3;
    for (int i = 0; i < 2; ++i) {
        game.Hide();
        app.Advance(1s);
        game.Show();
        app.Advance(1s);
        EXPECT_TRUE(pointer->IsActive());
        EXPECT_EQ(Balances::MoneyAmount, 300);
    }
    app.Advance(21s);
    EXPECT_FALSE(pointer->IsActive());
    EXPECT_TRUE(manager->IsTutorialStepCompleted("GetInCaterpillarBulldozer"));
    auto& menu = MakeWindow<MainMenuWindow>("Menu");
    manager->HideTutorial("GetInSkidSteer");
    manager->TutorialStepCompleted("GetInSkidSteer");
    EXPECT_FALSE(first->IsActive());
    app.Advance(4s);
    EXPECT_TRUE(menu.IsVisible());
}

TEST_F(MachinesTest, TheLessonEndsWithThePurchaseOrWithoutTheMoney) {
    for (auto price : {600, 200}) {
        Storage::Current().DeleteAll();
        auto& store = MakeStore("Bulldozer Caterpillar", price);
        auto object = Make("Manager");
        auto manager = object->Add<DemolitionConstructionManager>();
        Ref<SceneObject> pointer = Make("Pointer");
        manager->getInCaterpillarBulldozerTutorial = {pointer};
        auto done = Mark(manager->getInCaterpillarBulldozerTutorialCompletedEvent);
        MissionController::CurrentMission = 3;
        object->SetActive(true);
        manager->ShowTutorial("GetInCaterpillarBulldozer");
        EXPECT_TRUE(pointer->IsActive());
        if (price < 300) store.vehicles[0].AddMoneyPartially(price);
        app.Advance(600ms);
        EXPECT_FALSE(pointer->IsActive()) << price;
        EXPECT_TRUE(HasHappened(done)) << price;
        app.Advance(21s);
        EXPECT_FALSE(HasHappened(done)) << price;
        EXPECT_EQ(Balances::MoneyAmount, 300);
        object->DestroyNow();
        store.Owner().DestroyNow();
        app.Advance(20ms);
    }
}

TEST_F(MachinesTest, AMachineHurtsWhomItRunsInto) {
    auto bot = Make("Passer-by");
    Hit hit;
    hit.other = bot->Add<Collider>();
    auto health = bot->Add<Health>();
    bot->SetActive(true);
    app.Advance(20ms);
    auto before = health->currentHealth;
    auto& machine = *World::Current().Create("Machine")->Add<VehicleCollisions>();
    machine.OnHit(hit);
    EXPECT_EQ(health->currentHealth, before);
    bot->SetLayer(Layers::ByName("Bot"));
    machine.OnHit(hit);
    EXPECT_EQ(health->currentHealth, before - 5);
}

/// Three machines, one of them for sale, and a player who gets in and out at random.
class RandomMachinesTest : public MachinesTest {
protected:
    RandomMachinesTest() {
        for (int i = 0; i < 3; ++i) {
            auto& machine = MakeMachine(Names[i], {20.0f * static_cast<float>(i), 1, 0});
            // Hidden while somebody drives the machine.
            auto usage = World::Current().Create("usage", &machine);
            auto &getIn = MakePad(*usage, "get in vehicle"), &buy = MakePad(*usage, "buy button");
            auto& stats = *machine.Find<VehicleStats>();
            stats.usageIcons = usage, stats.getInButton = &getIn.Owner(), stats.buyButton = &buy.Owner();
            pads.insert(pads.end(), {&getIn, &buy});
            if (i == 1) machine.Add<TransportingVehicleController>();
            machine.SetActive(true);
            machines.emplace_back(machine.Find<VehicleDriver>());
        }
        store = &MakeStore("Excavator", 3000);
        for (auto name : {"Loader", "Truck"}) {
            CarStoreWindow::VehicleParameter given;
            given.name = given.templateName = name;
            given.SetBought(true);
            store->vehicles.push_back(given);
        }
        game = &MakeWindow<GameplayWindow>("Gameplay");
        game->Show();
        MakeWindow<StoreWindow>("Money");
        player = &MakePlayer({0, 1, 30});
        app.Advance(1s);
    }

    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    SceneObject& Moved() {
        auto machine = player->_myVehicleDriver();
        return machine ? machine->Owner() : player->Owner();
    }
    void Act() {
        auto which = Pick(3);
        auto& machine = *machines[static_cast<size_t>(which)];
        auto what = Pick(12);
        trace += std::to_string(what) + "/" + std::to_string(which) + " ";
        if (what < 3) Moved().SetPosition(machine.Owner().Position() + Vector3{0, 0, 5});
        if (what == 3) Moved().SetPosition({static_cast<float>(Pick(60)), 1, 30});
        if (what == 4) player->GetInVehicle(&machine);
        if (what == 5) player->GetOutVehicle();
        if (what == 6) machines[1]->Find<TransportingVehicleController>()->LoadCargo(CargoType::Rubble, 3);
        if (what == 7) machines[1]->Find<TransportingVehicleController>()->ClearCargo("");
        if (what == 8 && store->vehicles[static_cast<size_t>(which)].IsBought())
            UIVehicleItem::OnUseVehicleEvent.Raise(store->vehicles[static_cast<size_t>(which)]);
        if (what == 9 && Balances::MoneyAmount < 500) {
            auto more = Pick(900);
            Balances::AddMoney(more);
            given += more;
        }
        if (what == 10) store->IsVisible() ? store->Hide() : store->Show();
        app.Advance(std::chrono::milliseconds(20 * Pick(200)));
    }
    void Look() {
        auto inside = std::ranges::count_if(machines, [](auto& one) { return one->isDriverInside(); });
        EXPECT_EQ(inside, player->_myVehicleDriver() ? 1 : 0);
        auto& excavator = store->vehicles[0];
        auto paid = excavator.IsBought() ? 3000 : excavator.PartialPaymentAmount();
        EXPECT_EQ(Balances::MoneyAmount + paid, given);
        auto isAway = std::ranges::none_of(pads, [&](auto& pad) {
            return pad->Owner().IsActive() && (pad->Owner().Position() - Moved().Position()).Length() < 3;
        });
        if (isAway) {
            EXPECT_EQ(GameplayUserInterface::GetInVehicleProgressValue, 0);
        }
    }

    static constexpr std::array Names{"Excavator", "Truck", "Loader"};
    std::vector<Ref<TriggerInGameButton>> pads;
    std::vector<Ref<VehicleDriver>> machines;
    CarStoreWindow* store = nullptr;
    GameplayWindow* game = nullptr;
    PlayerInteraction* player = nullptr;
    int given = 0;
    std::mt19937 random;
    std::string trace;
};

TEST_F(RandomMachinesTest, NoMoneyAndNobodyGetsLost) {
    auto runs = std::getenv("DEMOLITION_RUNS");
    auto errors = log.Count(LogLevel::Error);
    for (int i = 0; i < (runs ? std::atoi(runs) : 1) * 100; ++i) {
        Act();
        Look();
        ASSERT_FALSE(HasFailure()) << trace.substr(trace.size() < 400 ? 0 : trace.size() - 400);
    }
    EXPECT_EQ(log.Count(LogLevel::Error), errors) << ::testing::PrintToString(log.Texts(LogLevel::Error));
}

}  // namespace
}  // namespace Game
