#include <map>

#include "game/base/Deeds.h"
#include "game/base/GameState.h"
#include "game/money/UpgradeController.h"
#include "game/shell/windows/GameManager.h"
#include "game/world/bots/AISensor.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/controls/GameInput.h"
#include "game/world/vehicles/Bumper.h"
#include "game/world/vehicles/DamageHandler.h"
#include "game/world/vehicles/ExplodedVehicle.h"
#include "game/world/vehicles/StartHold.h"
#include "game/world/vehicles/VehicleController.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "game/world/vehicles/VehicleMeshesDeformation.h"
#include "game/world/vehicles/VehicleStats.h"
#include "platform/input/Input.h"
#include "platform/render/MeshView.h"
#include "platform/resources/Resources.h"
#include "tests/game/world/vehicles/VehiclesTest.h"

namespace Game {
namespace {

class CarTest : public VehiclesTest {
protected:
    GameInput& Controls() {
        if (!controls) controls = World::Current().Create("Controls")->Add<GameInput>();
        return *controls;
    }
    AIWaypointSystem* MakeNode(const Vector3& place) {
        auto object = Make("Node", place);
        auto zone = object->Add<Collider>();
        zone->isZone = true;
        zone->size = {4, 4, 4};
        return object->Add<AIWaypointSystem>();
    }
    Ref<GameInput> controls;
};

TEST_F(CarTest, ThePlayerDrivesSteersAndStopsByItself) {
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true);
    GetIn(car, player);
    Controls().gear = 1;
    Controls().isSteeringWheelHold = true;
    app.Advance(6s);
    auto controller = car.Find<CarController>();
    EXPECT_EQ(player.player()->distanceTraveled, 0) << "who drives doesn't walk";
    EXPECT_GT(controller->currentSpeed, 45);
    EXPECT_LE(controller->currentSpeed, controller->maxSpeedKMH + 1);
    EXPECT_FALSE(controller->areBrakeLightsOn);
    car.Find<Body>()->SetVelocity({0, 0, 60});  // as after a fall from a bridge
    app.Advance(40ms);
    EXPECT_LE(controller->currentSpeed, controller->maxSpeedKMH + 1);
    Controls().brakingForceInput = 1;
    app.Advance(40ms);
    EXPECT_TRUE(controller->areBrakeLightsOn);
    Controls().brakingForceInput = 0;
    auto yaw = car.Owner().Rotation().ToEuler().y;
    Controls().steerValue = 1;
    app.Advance(1s);
    EXPECT_GT(std::remainder(car.Owner().Rotation().ToEuler().y - yaw, 360.0f), 10);
    EXPECT_GT((car.Owner().Rotation() * Vector3{0, 1, 0}).y, 0.9f);
    Controls().steerValue = 0;
    Controls().isSteeringWheelHold = false;
    app.Advance(2500ms);
    EXPECT_TRUE(controller->activeSlowdown);
    EXPECT_LT(controller->currentSpeed, 2);
    app.Advance(12s);
    Controls().steerValue = 1;
    app.Advance(40ms);
    EXPECT_GT(controller->wheelsCollider[0]->steering, 10) << "though it sleeps";
}

TEST_F(CarTest, WaitsForTheStartOfARaceAndStopsBehindTheResults) {
    auto& car = MakeCar();
    GetIn(car, MakePerson("Player", true));
    Controls().gear = 1;
    Controls().isSteeringWheelHold = true;
    auto speed = [&] {
        app.Advance(2s);
        return car.Find<CarController>()->currentSpeed;
    };
    StartHold start;
    start.Take();
    EXPECT_LT(speed(), 1) << "before the start";
    start.Release();
    app.Advance(2s);
    EXPECT_GT(speed(), 45);
    GameState::AreResultsShown = true;
    EXPECT_LT(speed(), 1) << "behind the results";
}

TEST_F(CarTest, OnlyThePlayerSwitchesThePoliceLightsOn) {
    for (auto isPlayer : {false, true}) {
        auto& car = MakeCar();
        auto lights = Point("light bar", {}, &car.Owner());
        car.Find<CarController>()->policeLightBar = lights;
        GetIn(car, MakePerson(isPlayer ? "Player" : "Bot", isPlayer));
        app.Advance(40ms);
        EXPECT_EQ(lights->IsActive(), isPlayer);
        car.Owner().DestroyNow();
    }
}

TEST_F(CarTest, OnlyOneWithADriversSeatIsParked) {
    for (auto hasDriversSeat : {true, false}) {
        auto& car = MakeCar();
        car._seats[0].DriverSeat = hasDriversSeat;
        auto controller = car.Find<CarController>();
        controller->increaseCarDrag = false;
        controller->verticalInput = 1;
        app.Advance(40ms);
        EXPECT_EQ(controller->increaseCarDrag, hasDriversSeat);
        EXPECT_EQ(controller->verticalInput, hasDriversSeat ? 0 : 1);
        car.Owner().DestroyNow();
    }
}

TEST_F(CarTest, OnlyHardCrashesHurtAndNoTouchAfterThem) {
    auto& car = MakeCar();
    app.Advance(40ms);
    auto wall = Make("Wall", {0, 50, 0});
    Hit hit;
    hit.other = wall->Add<Collider>();
    hit.pointCount = 1;
    struct Case {
        float speed;
        int left;
    };
    for (auto [speed, left] : {Case{9, 100}, {12.5f, 88}, {1, 88}, {20, 68}, {9, 68}}) {
        hit.speed = {0, 0, speed};
        for (int colliders = 0; colliders < 2; ++colliders) car.Find<CarController>()->OnHit(hit);
        EXPECT_EQ(car.Find<VehicleHealth>()->currentHealth, left) << speed;
        app.Advance(200ms);
    }
}

TEST_F(CarTest, ItGlancesOffWallsAndNotOffWhatItLandsOn) {
    auto& car = MakeCar();
    auto bumper = car.Owner().Add<Bumper>();
    auto body = car.Find<Body>();
    Hit hit;
    hit.mine = car.Find<Collider>();
    hit.other = Make("Obstacle", {0, 50, 0})->Add<Collider>();
    hit.pointCount = 1;
    for (auto isFloor : {true, false}) {
        body->SetVelocity({0, 0, 10});
        app.Advance(40ms);
        body->SetTurning({1, 0, 0});
        hit.points[0] = {car.Owner().Position() + Vector3{0.8f, 0.4f, 2},
                         isFloor ? Vector3{0, 1, 0} : Vector3{0, 0, -1}};
        bumper->OnHit(hit);
        EXPECT_EQ(body->Turning().x != 0, isFloor);
    }
}

TEST_F(CarTest, PeopleAreRunOverFrom11Kmh) {
    auto& car = MakeCar();
    GetIn(car, MakePerson("Player", true));
    auto& bot = MakePerson("Bot", false, {0, 0, 40});
    Hit hit;
    hit.other = bot.Owner().Add<Collider>();
    hit.pointCount = 1;
    for (auto [speed, left] : {std::pair{10.9f, 100.0f}, {11.9f, 89.0f}}) {
        car.Find<CarController>()->currentSpeed = speed;
        car.Find<CarController>()->OnHit(hit);
        EXPECT_EQ(bot.health->currentHealth, left) << speed;
    }
    hit.speed = {0, 0, 20};
    car.Find<VehicleHealth>()->SetHealth(50);
    car.Find<CarController>()->OnHit(hit);
    EXPECT_EQ(car.Find<VehicleHealth>()->currentHealth, 49) << "people hardly damage a car";
}

TEST_F(CarTest, AHurtCarRecoversButNotFromItsEnd) {
    auto health = MakeCar().Find<VehicleHealth>();
    health->shouldRegenerateHealth = true;
    health->TakeDamage(3, false, false);
    app.Advance(1s);
    EXPECT_EQ(health->currentHealth, 101);
    health->SetHealth(0);
    app.Advance(1s);
    EXPECT_EQ(health->currentHealth, 0);
}

TEST_F(CarTest, TheMotorIsStrongAtTheStartAndWeakAtSpeed) {
    auto& car = MakeCar();
    app.Advance(40ms);
    auto controller = car.Find<CarController>();
    struct Case {
        float speed, share;
    };
    for (auto [speed, share] : {Case{0, 2}, {25, 1}, {125, 0.5f}, {200, 0.5f}}) {
        controller->ApplyInput(0, 1, 0, 0, 0);
        controller->currentSpeed = speed;
        controller->OnStep();
        EXPECT_FLOAT_EQ(controller->calTorque, controller->motorForce * share) << speed;
    }
    controller->stopCar = true;
    controller->OnStep();
    EXPECT_EQ(controller->calTorque, 0);
    EXPECT_EQ(controller->currentbreakForce, controller->brakingForce);
}

TEST_F(CarTest, AParkedCarStaysOnASlope) {
    auto slope = Make("Slope", {100, 0, 0});
    slope->Add<Collider>()->size = {30, 1, 60};
    slope->SetLocalEuler({15, 0, 0});
    slope->SetActive(true);
    auto& car = MakeCar(1, {100, 0.7f, 0});
    car.Owner().SetRotation(Quaternion::FromEuler({15, 0, 0}));
    app.Advance(1s);
    auto before = car.Owner().Position();
    app.Advance(10s);
    EXPECT_LT((car.Owner().Position() - before).Length(), 0.3f);
}

TEST_F(CarTest, TheEngineStopsWithItsDriverThoughTheCarStoodStill) {
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true);
    GetIn(car, player);
    app.Advance(5s);
    ASSERT_TRUE(car.Find<Body>()->IsAsleep());
    EXPECT_TRUE(car.Find<CarController>()->engine.IsHeard());
    player.GetOutVehicle();
    app.Advance(3s);
    EXPECT_FALSE(car.Find<CarController>()->engine.IsHeard());
}

TEST_F(CarTest, ABotDrivesFromNodeToNodeAndStopsBehindACar) {
    auto& car = MakeCar();
    auto& bot = MakePerson("Bot", false);
    auto first = MakeNode({0, 1, 25}), second = MakeNode({25, 1, 45});
    first->nextWaypoints = {first, second};
    for (auto each : {first, second}) each->Owner().SetActive(true);
    EXPECT_EQ(first->nextWaypoints.size(), 1u);
    EXPECT_EQ(first->GetNextAIWaypoint({0, 0, -1}), second);
    EXPECT_EQ(second->GetNextAIWaypoint({0, 0, 1}), second);

    auto driver = car.Find<CarAI>();
    driver->desiredSpeed = 25;
    driver->SetWaypoint(first);
    GetIn(car, bot);
    app.Advance(8s);
    EXPECT_EQ(driver->currentWaypoint.Get(), &second->Owner());
    app.Advance(4s);
    EXPECT_GT(car.Owner().Position().x, 8);

    auto controller = car.Find<CarController>();
    EXPECT_FALSE(controller->areBrakeLightsOn);
    driver->StopDriving();
    app.Advance(100ms);
    EXPECT_TRUE(controller->areBrakeLightsOn);
}

TEST_F(CarTest, ABotBrakesForWhatIsInItsWayAndThenDrivesOn) {
    auto& car = MakeCar();
    auto sensor = Point("sensor", {}, &car.Owner())->Add<AISensor>();
    sensor->carAI = car.Find<CarAI>();
    GetIn(car, MakePerson("Bot", false));
    auto other = Make("Other", {0, 50, 0})->Add<Collider>();
    auto& brake = car.Find<CarController>()->brakingForceInput;
    brake = 0;
    for (auto isZone : {true, false}) {
        other->isZone = isZone;
        sensor->OnInside(*other);
        EXPECT_EQ(brake, isZone ? 0 : 1);
    }
    sensor->OnLeave(*other);
    EXPECT_EQ(brake, 0);
}

TEST_F(CarTest, AStuckBotGoesOnFromItsNodeThoughTheNextOneIsGone) {
    auto& car = MakeCar();
    auto& bot = MakePerson("Bot", false);
    auto node = MakeNode({0, 1, 25}), next = MakeNode({0, 1, 45});
    node->nextWaypoints = {next};
    for (auto each : {node, next}) each->Owner().SetActive(true);
    next->Owner().DestroyNow();
    car.Find<CarAI>()->SetWaypoint(node);
    GetIn(car, bot);
    car.Find<Body>()->SetKinematic(true);
    app.Advance(14s);
    EXPECT_NEAR(car.Owner().Position().z, 25, 0.1f);
}

TEST_F(CarTest, DamageShowsByBandsAndEndsInFlames) {
    auto& car = MakeCar();
    auto health = car.Find<VehicleHealth>();
    std::vector<SceneObject*> signs;
    for (auto sign : {&VehicleHealth::engineDemageLevel1, &VehicleHealth::engineDemageLevel2,
                      &VehicleHealth::engineDemageLevel3}) {
        health->*sign = Point("smoke", {}, &car.Owner());
        signs.push_back((health->*sign).Get());
    }
    struct Case {
        int health, level;
    };
    for (auto [left, level] :
         {Case{65, 0}, {64, 1}, {46, 1}, {45, 1}, {44, 2}, {26, 2}, {25, 2}, {24, 3}, {1, 3}}) {
        health->currentHealth = left;
        app.Advance(20ms);
        for (int i = 0; i < 3; ++i) EXPECT_EQ(signs[size_t(i)]->IsActiveSelf(), level == i + 1) << left;
    }
    health->currentHealth = 100;
    for (int i = 0; i < 20; ++i) health->TakeDamage(0, false, true);
    EXPECT_TRUE(car.Owner().IsActive());
    health->TakeDamage(0, false, true);
    EXPECT_FALSE(car.Owner().IsActive());
}

TEST_F(CarTest, OnlyWhatThePlayerDestroysCountsAndOnlyOnce) {
    int destroyed = 0;
    ScopedConnection deeds = Deeds::OnDeed.Add([&](auto deed, float) { destroyed += deed == "destructor"; });
    for (auto isByPlayer : {false, true}) {
        auto health = MakeCar().Find<VehicleHealth>();
        for (int hits = 0; hits < 3; ++hits) health->TakeDamage(60, isByPlayer, false);
        EXPECT_EQ(destroyed, isByPlayer);
    }
}

TEST_F(CarTest, SmokeRisesAboveWhatIsTooHighToLookOver) {
    Resources assets{"assets"};
    assets.Serve(World::Current());
    for (auto [kind, isHigh] : {std::pair{"Sedan", false}, {"Bus", true}}) {
        auto vehicle = World::Current().Copy(*assets.LoadTemplate(Format("Game/Vehicles/{0}", kind)));
        EXPECT_EQ(vehicle->FindChild("front/smoke")->Position().y > 1.8f, isHigh) << kind;
    }
}

TEST_F(CarTest, AnExplosionThrowsTheDriverOut) {
    auto& car = MakeCar();
    auto& player = MakePerson("Player", true);
    player.health->UpdateHealth(200);
    GetIn(car, player);
    car.Find<VehicleHealth>()->TakeDamage(150, false, false);
    EXPECT_FALSE(player.inVehicle());
    EXPECT_FALSE(car.isPlayerInside());
    EXPECT_EQ(player.health->currentHealth, 100);
    Ref<SceneObject> left = &car.Owner();
    app.Advance(31s);
    EXPECT_FALSE(left);
}

TEST_F(CarTest, RepairedDentsDontSpoilTheUndentedMesh) {
    auto object = Make("Thing", {});
    auto view = object->Add<MeshView>();
    auto dents = object->Add<DamageHandler>();
    dents->deformationRadius = 2;
    dents->deformationStrength = 5;
    object->SetActive(true);
    auto original = view->Shown()->vertices[0].position;
    Hit hit;
    hit.speed = {0, 0, 10};
    hit.points[0] = {view->Shown()->vertices[0].position, {0, 0, 1}};
    hit.pointCount = 1;
    for (int i = 0; i < 2; ++i) {
        dents->HandleCollision(hit);
        app.Advance(1s);
        EXPECT_NE(view->Shown()->vertices[0].position, original);
        dents->Repair();
        EXPECT_EQ(view->Shown()->vertices[0].position, original);
    }
    dents->HandleCollision(hit);
    dents->Repair();  // in the same frame, before the mesh is dented
    app.Advance(1s);
    EXPECT_EQ(view->Shown()->vertices[0].position, original);
}

TEST_F(CarTest, TouchesBeforeACrashDontPreventItsDent) {
    auto object = Make("Thing", {});
    object->Add<MeshView>();
    auto dents = object->Add<DamageHandler>();
    object->SetActive(true);
    auto hit = [&](const char* layer, const Vector3& normal) {
        Hit hit;
        auto other = Make("Other", {0, 50, 0});
        other->SetLayer(Layers::ByName(layer));
        hit.other = other->Add<Collider>();
        hit.speed = {0, 0, -20};
        hit.points[0] = {{0, 0, 0.5f}, normal};
        hit.pointCount = 1;
        dents->HandleCollision(hit);
        return !dents->_collisionEvents.empty();
    };
    EXPECT_FALSE(hit("Loose", {0, 0, -1})) << "a fence that is knocked over";
    EXPECT_FALSE(hit("Default", Normalized({0, 1, -0.2f}))) << "a kerb below the car";
    EXPECT_FALSE(hit("Default", {-1, 0, 0})) << "a wall along which the car slides";
    EXPECT_TRUE(hit("Default", {0, 0, -1}));
}

/// The edges of a mesh whose triangles lie on one side only. A closed mesh has none.
size_t CountOpenEdges(const Mesh& mesh) {
    auto round = [](float length) { return std::lround(length * 1e4f); };
    auto key = [&](const Vector3& at) { return std::array{round(at.x), round(at.y), round(at.z)}; };
    std::map<std::pair<std::array<long, 3>, std::array<long, 3>>, int> edges;
    for (size_t at = 0; at < mesh.indices.size(); ++at) {
        auto next = at % 3 == 2 ? at - 2 : at + 1;
        auto from = key(mesh.vertices[mesh.indices[at]].position);
        auto to = key(mesh.vertices[mesh.indices[next]].position);
        from < to ? ++edges[{from, to}] : --edges[{to, from}];
    }
    return std::ranges::count_if(edges, [](auto& edge) { return edge.second != 0; });
}

TEST_F(CarTest, DentsOpenNoGapsAndSpareWheels) {
    const std::vector<Bounds> rigid{{{0.4f, 0, 0}, 0.15f}};
    // The part is a cube that is stretched, or mirrored as well.
    for (auto scale : {Vector3{2, 1, 1}, Vector3{-2, 1, 1}}) {
        SCOPED_TRACE(scale.x);
        auto toVehicle = Matrix4::FromPose({}, {}, scale);
        auto mesh = *Mesh::Of(Shape::Box);
        mesh.solidIndices = mesh.indices.size() / 2;  // three sides are of glass, which has material 1
        for (size_t v = mesh.vertices.size() / 2; v < mesh.vertices.size(); ++v)
            mesh.vertices[v].material = 1;
        size_t size = 0;
        for (int crash = 0; crash < 20; ++crash) {
            if (crash == 1) size = mesh.vertices.size();
            Dent{{0, 0, -0.5f}, {0, 0, 1}, 0.4f, 0.4f}.Apply(mesh, toVehicle, rigid);
        }
        EXPECT_LT(mesh.vertices.size(), 2 * size) << "it grows with each crash";
        EXPECT_EQ(CountOpenEdges(mesh), 0);
        for (size_t at = 0; at < mesh.indices.size(); ++at)
            ASSERT_EQ(mesh.vertices[mesh.indices[at]].material == 1, at >= mesh.solidIndices);
        float deepest = 0;
        for (auto& vertex : mesh.vertices) {
            auto place = toVehicle.Apply(vertex.position);
            EXPECT_GE((place - rigid[0].center).Length(), rigid[0].radius);
            EXPECT_NEAR(vertex.normal.Length(), 1, 1e-3f);
            if (std::abs(place.x) < 0.1f && std::abs(place.y) < 0.1f && place.z < 0.2f)
                deepest = std::max(deepest, place.z + 0.5f);
        }
        EXPECT_NEAR(deepest, 0.4f, 0.01f);
    }
}

/// A driver may bump into the same wall again and again.
TEST_F(CarTest, EqualBumpsDontDeepenADent) {
    auto object = Make("Thing", {});
    auto view = object->Add<MeshView>();
    auto dents = object->Add<DamageHandler>();
    object->SetActive(true);
    Hit hit;
    hit.points[0] = {{0, 0, -0.5f}, {0, 0, 1}};
    hit.pointCount = 1;
    auto bump = [&](float speed) {
        hit.speed = {0, 0, speed};
        dents->HandleCollision(hit);
        app.Advance(1s);
        auto deepest = -0.5f;  // of the cube's front
        for (auto& vertex : view->Shown()->vertices) {
            auto& at = vertex.position;
            if (std::abs(at.x) < 0.2f && std::abs(at.y) < 0.2f && at.z < 0.4f)
                deepest = std::max(deepest, at.z);
        }
        return deepest + 0.5f;
    };
    for (int round = 0; round < 2; ++round) {
        auto slow = bump(4);
        EXPECT_GT(slow, 0.05f);
        for (int i = 0; i < 10; ++i) EXPECT_EQ(bump(4), slow);
        auto fast = bump(8);
        EXPECT_GT(fast, 1.5f * slow);
        EXPECT_LT(fast, 2.1f * slow);
        dents->Repair();
    }
}

TEST_F(CarTest, OnlyAHardImpactDents) {
    auto object = Make("Thing", {});
    auto view = object->Add<MeshView>();
    auto dents = object->Add<VehicleMeshesDeformation>();
    dents->UseMeshesDeformation = true;
    dents->meshFilters = {view};
    auto other = Make("Wall", {0, 50, 0});
    Hit hit;
    hit.other = other->Add<Collider>();
    object->SetActive(true);
    app.Advance(20ms);
    auto original = view->Shown()->vertices[0].position;
    hit.points[0].place = original;
    hit.pointCount = 1;
    hit.speed = {0, 0, 2};
    dents->OnHit(hit);
    EXPECT_EQ(view->Shown()->vertices[0].position, original);
    hit.speed = {0, 0, 2.1f};
    for (int times = 0; times < 2; ++times) {
        dents->OnHit(hit);
        EXPECT_GT(view->Shown()->vertices[0].position.z, original.z + 0.01f);
        dents->Repair();
        app.Advance(8s);
        EXPECT_NEAR(view->Shown()->vertices[0].position.z, original.z, 0.002f);
    }
}

TEST_F(CarTest, AWreckVanishesAfterHalfAMinute) {
    WeakRef<SceneObject> wreck = &World::Current().Create("Wreck")->Add<ExplodedVehicle>()->Owner();
    app.Advance(29s);
    EXPECT_TRUE(wreck);
    app.Advance(2s);
    EXPECT_FALSE(wreck);
}

TEST_F(CarTest, KeysAndTheWheelDriveADriverVehicle) {
    auto machine = Make("Roller", {0, 0.6f, 0});
    auto driver = machine->Add<VehicleDriver>();
    auto controller = machine->Add<VehicleController>();
    machine->SetActive(true);
    MakePerson("Player", true).GetInVehicle(driver);
    struct Case {
        std::vector<Key> keys;
        bool isHeld;
        int32_t gear;
        float throttle, brakes, steering;
    };
    Controls().steerValue = 0.5f;
    for (auto& [keys, isHeld, gear, throttle, brakes, steering] :
         {Case{{}, false, 1, 0, 0, 0.5f}, Case{{}, true, 1, 1, 0, 0.5f}, Case{{}, true, -1, 0, 1, 0.5f},
          Case{{Key::S, Key::A}, true, 1, 1, 1, -1}, Case{{Key::Up, Key::Right}, false, 0, 1, 0, 1}}) {
        SCOPED_TRACE(Format("{0} keys, gear {1}, held: {2}", keys.size(), gear, isHeld));
        Controls().isSteeringWheelHold = isHeld;
        Controls().gear = gear;
        for (auto key : keys) Input::Current().Press(key);
        app.Advance(20ms);
        EXPECT_EQ(controller->input.throttle, throttle);
        EXPECT_EQ(controller->input.brakes, brakes);
        EXPECT_EQ(controller->input.steering, steering);
        for (auto key : keys) Input::Current().Release(key);
    }
    // A window that covers the screen gets the keys, too: the player may be typing a text.
    auto cover = World::Current().CreateInactive("Cover");
    cover->Add<EventSystem>()->takesOver = true;
    cover->SetActive(true);
    Controls().isSteeringWheelHold = false;
    Input::Current().Press(Key::W);
    app.Advance(20ms);
    EXPECT_EQ(controller->input.throttle, 0);
    cover->Destroy();
    app.Advance(40ms);
    EXPECT_EQ(controller->input.throttle, 1);

    GameManager::IsGamePaused = true;
    app.Advance(20ms);
    EXPECT_EQ(controller->input.throttle, 0);
    EXPECT_EQ(controller->input.steering, 0);
}

TEST_F(CarTest, TheTracksOfABulldozerRunAsItDrives) {
    Resources assets{"assets"};
    assets.Serve(World::Current());
    auto machine = World::Current().Copy(*assets.LoadTemplate("Game/Vehicles/Bulldozer"));
    machine->SetPosition({0, 0.1f, 0});
    auto& player = MakePerson("Player", true);
    app.Advance(1s);
    // A part of the track that touches the ground.
    auto& shoe = *machine->FindChild("track_l")->FindChild("shoe_l7");
    /// How far the part moves forwards in one frame, in metres, relative to the machine.
    auto runs = [&] {
        auto before = shoe.LocalPosition().z;
        app.Advance(20ms);
        return shoe.LocalPosition().z - before;
    };
    EXPECT_EQ(runs(), 0);
    player.GetInVehicle(machine->Find<VehicleDriver>());
    for (auto [key, way] : {std::pair{Key::W, -1.0f}, {Key::S, 1.0f}}) {
        Input::Current().Press(key);
        app.Advance(4s);
        auto speed = machine->Find<VehicleDriver>()->CurrentSpeed() / 3.6f;
        auto most = 0.0f;
        // At the end of its way the part jumps back.
        for (int i = 0; i < 10; ++i) most = std::max(most, runs() * way);
        EXPECT_NEAR(most, std::abs(speed) * 0.02f, 0.01f) << speed;
        Input::Current().Release(key);
    }
    player.GetOutVehicle();
    app.Advance(4s);
    EXPECT_EQ(runs(), 0);
}

TEST_F(CarTest, UpgradesRaiseAMachineToItsLimit) {
    auto upgrades = World::Current().Create("Upgrades")->Add<UpgradeController>();
    upgrades->upgrades.push_back({"engine", 1, {{{0, 1, 0, 1}, {200, 201, 1, 0}}}});
    auto stats = World::Current().Create("Roller")->Add<VehicleStats>();
    for (auto [starting, upgrade, level] : {std::tuple{1, 0, 1}, {1, 9, 10}, {1, 60, 50}, {-3, 0, 1}}) {
        stats->startingEngineLevel = starting;
        upgrades->upgrades[0].SetUpgradeLevel(upgrade);
        EXPECT_EQ(stats->EngineLevel(), level);
    }
    EXPECT_EQ(stats->LoadoutLevel(), 1);
}

/// Cars of the garage are switched off while the player is far away. Upgrades must reach them all the
/// same.
TEST_F(CarTest, UpgradesMakeACarFasterThatWasSwitchedOff) {
    auto upgrades = World::Current().Create("Upgrades")->Add<UpgradeController>();
    upgrades->upgrades.push_back({"engine", 1, {{{0, 1, 0, 1}, {200, 201, 1, 0}}}});
    auto& car = *MakeCar().Find<CarController>();
    car.maxSpeedKMH = 40;
    app.Advance(1s);
    car.Owner().SetActive(false);
    app.Advance(1s);
    car.Owner().SetActive(true);
    upgrades->upgrades[0].SetUpgradeLevel(200);
    app.Advance(3100ms);
    EXPECT_EQ(car.maxSpeedKMH, 90);
}

TEST_F(CarTest, ADriverVehicleFreezesAfterItsDriverHasLeft) {
    auto machine = Make("Roller", {0, 0.6f, 0});
    auto body = machine->Add<Body>();
    machine->Add<Collider>();
    auto driver = machine->Add<VehicleDriver>();
    machine->SetActive(true);
    auto& player = MakePerson("Player", true);
    app.Advance(2100ms);
    EXPECT_TRUE(body->IsKinematic());
    player.GetInVehicle(driver);
    EXPECT_FALSE(body->IsKinematic());
    player.GetOutVehicle();
    app.Advance(2s);
    player.GetInVehicle(driver);  // before the machine was frozen
    app.Advance(2s);
    EXPECT_FALSE(body->IsKinematic());
    player.GetOutVehicle();
    app.Advance(3100ms);
    EXPECT_TRUE(body->IsKinematic());

    // He gets out on the left, unless a wall is there.
    auto left = player.Owner().Position() - Vector3{3, 0, 0};
    player.GetInVehicle(driver);
    auto wall = Make("Wall", left);
    wall->Add<Collider>()->size = {2, 4, 2};
    wall->SetActive(true);
    player.GetOutVehicle();
    EXPECT_GT((player.Owner().Position() - left).Length(), 2);
}

}  // namespace
}  // namespace Game
