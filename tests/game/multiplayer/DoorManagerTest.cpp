#include "game/multiplayer/CustomNetManager.h"
#include "game/multiplayer/DoorManager.h"
#include "game/multiplayer/Instance.h"
#include "game/world/bots/BotSpawner.h"
#include "game/world/bots/CarAI.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/animation/Animator.h"
#include "platform/animation/AnimatorPlan.h"
#include "platform/physics/Walker.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

class DoorManagerTest : public GameTest {
protected:
    DoorManagerTest() {
        auto object = World::Current().Create("Door");
        auto zone = object->Add<Collider>();
        zone->isZone = true;
        zone->size = {2, 2, 2};
        zone->Reshape();
        door = object->Add<DoorManager>();
    }
    Ref<SceneObject> Visitor(const std::string& tag) {
        auto object = World::Current().Create("Visitor");
        object->SetTag(tag);
        object->Add<Walker>();
        app.Advance(200ms);
        return object;
    }
    Ref<DoorManager> door;
};

TEST_F(DoorManagerTest, IsOpenWhileAnyPlayerIsInside) {
    Visitor("Vehicle");
    EXPECT_FALSE(door->isDoorOpen);
    auto anna = Visitor("Player"), ben = Visitor("Player");
    EXPECT_TRUE(door->isDoorOpen);
    anna->SetPosition({9, 0, 0});
    app.Advance(500ms);
    EXPECT_TRUE(door->isDoorOpen);
    ben->Destroy();  // ben's object is gone without having left the zone
    app.Advance(500ms);
    EXPECT_FALSE(door->isDoorOpen);
}

TEST_F(DoorManagerTest, ShowsWhatTheHostTells) {
    Resources::Current().Provide("door", R"({
        "parameters": { "OpenDoor": 0, "CloseDoor": 0 },
        "layers": [{ "states": [{ "name": "Closed" }, { "name": "Open" }],
                     "fromAny": [{ "to": "Open", "trigger": "OpenDoor" }, { "to": "Closed", "trigger": "CloseDoor" }] }]})");
    auto plan = Resources::Current().LoadPlan("door");
    plan->motions = std::make_shared<MotionSet>();
    door->animator = door->Owner().Add<Animator>();
    door->animator->plan = plan;
    door->door = World::Current().Create("Leaf");
    auto leaf = door->door->Add<Collider>();
    for (auto isOpen : {true, false, true}) {
        door->isDoorOpen = isOpen;
        door->OnSynchronised();
        app.Advance(500ms);
        EXPECT_EQ(door->animator->State(), isOpen ? "Open" : "Closed");
        EXPECT_EQ(leaf->IsActive(), !isOpen);
    }
}

using InstanceTest = GameTest;

TEST_F(InstanceTest, EachHasAPlaceOfItsOwn) {
    EXPECT_FALSE(Instance::Create("Nobody hosts"));
    auto original = World::Current().Create("Instance");
    original->SetActive(false);
    original->Add<Instance>();
    auto session = World::Current().Create("Session")->Add<CustomNetManager>();
    session->instanceTemplate = original;
    session->Host();
    auto first = Instance::Create("Harbour"), second = Instance::Create("Harbour");
    ASSERT_TRUE(first && second);
    first->RemovePlayer(1);
    EXPECT_EQ(Instance::instances->size(), 1u) << "the second one has the name now";
    second->RemovePlayer(1);
    EXPECT_TRUE(Instance::instances->empty());
    // The two other instances still exist.
    EXPECT_FLOAT_EQ(Instance::Create("Lake")->Owner().Position().z, 3000);
}

TEST_F(InstanceTest, IsFilledInOrder) {
    auto make = [](const char* name) { return Ref(World::Current().Create(name)); };
    auto car = make("Car"), driver = make("Driver"), lamp = make("Lamp"), walker = make("Walker");
    car->Add<CarAI>();
    car->Add<VehicleSync>();
    for (auto& each : {driver, walker}) each->Add<BotSpawner>();
    auto place = make("Place"), goal = make("Goal");
    place->SetPosition({1, 2, 3});
    for (auto& original : {car, driver, lamp, walker}) original->SetActive(false);
    log.Clear();
    auto instance = World::Current().CreateInactive("Instance")->Add<Instance>();
    instance->vehicles = {{"", car, place, goal, true, place}};
    instance->worldObjects = {{"", lamp, place}};
    instance->npcs = {{"", walker, place, goal}};
    instance->botSpawnerTemplate = driver;
    instance->Owner().SetActive(true);
    app.Advance(20ms);
    std::vector<std::string> names;
    for (auto& object : instance->instancedServerWorldObjects) {
        names.push_back(object->Name());
        EXPECT_EQ(object->Position(), place->Position());
        EXPECT_TRUE(object->IsActive());
    }
    EXPECT_EQ(names,
              (std::vector<std::string>{"Driver(Clone)", "Car(Clone)", "Lamp(Clone)", "Walker(Clone)"}));
    auto& made = instance->instancedServerWorldObjects;
    EXPECT_EQ(made[0]->Find<BotSpawner>()->_targetedVehicle, made[1]->Find<VehicleSync>());
    EXPECT_EQ(made[1]->Find<CarAI>()->currentWaypoint, goal);
    EXPECT_EQ(made[3]->Find<BotSpawner>()->_targetedWaypoint, goal);
    EXPECT_EQ(log.Texts(LogLevel::Info).back(), "Instanced world objects: 4");
}

}  // namespace
}  // namespace Game
