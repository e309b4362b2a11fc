#include "platform/physics/Body.h"
#include "platform/physics/Wheel.h"
#include "tests/platform/physics/PhysicsTest.h"

namespace platform {
namespace {

class BodyTest : public PhysicsTest {};

TEST_F(BodyTest, FallsLikeAStone) {
    auto stone = Thing("Stone", {0, 100, 0});
    stone->turnDrag = 0;
    Pass(2);
    EXPECT_NEAR(stone->Velocity().y, -9.81f * 2, 0.01f);
    EXPECT_NEAR(stone->Owner().Position().y, 100 - 9.81f * 2 * 2 / 2, 0.25f);
}

TEST_F(BodyTest, ComesToRestWhereItLandsAndSleeps) {
    Floor();
    auto box = Thing("Box", {3, 2, 1});
    Pass(5);
    EXPECT_THAT(box->Owner().Position(), IsNear(Vector3{3, 0.5f, 1}, 0.02f));
    EXPECT_TRUE(box->IsAsleep());
}

TEST_F(BodyTest, WakesWhenItsFloorGoesOrMoves) {
    auto floor = Floor();
    auto box = Thing("Box", {0, 0.5f, 0});
    Pass(4);
    ASSERT_TRUE(box->IsAsleep());
    floor->Owner().SetPosition({0, -3.5f, 0});
    Pass(3);
    EXPECT_NEAR(box->Owner().Position().y, -2.5f, 0.02f);
    Pass(3);
    ASSERT_TRUE(box->IsAsleep());
    floor->Owner().Destroy();
    Pass(1);
    EXPECT_LT(box->Owner().Position().y, -6);
}

TEST_F(BodyTest, GoesWhereItsObjectIsPut) {
    Floor();
    auto box = Thing("Box", {0, 0.5f, 0});
    Pass(4);
    box->Owner().SetPosition({10, 5, 0});
    Pass(3);
    EXPECT_THAT(box->Owner().Position(), IsNear(Vector3{10, 0.5f, 0}, 0.05f));
}

TEST_F(BodyTest, KeepsItsWayWhenOthersOnlyTurnIt) {
    std::vector<float> places;
    for (auto isTurned : {false, true}) {
        PhysicsBed bed(60);
        auto walker = bed.Thing("Walker", {0, 50, 0});
        walker->SetUpright(true);
        walker->hasWeight = false;
        walker->SetVelocity({0, 0, 5});
        for (int i = 0; i < 60; ++i) {
            if (isTurned) walker->Owner().SetLocalEuler({0, i * 3.0f, 0});
            bed.RunFrame();
        }
        places.push_back(walker->Owner().Position().z);
    }
    EXPECT_FLOAT_EQ(places[0], places[1]);
}

TEST_F(BodyTest, MovesWithItsOwnersColliders) {
    auto car = Make("Car", {0, 10, 0});
    auto body = car->Add<Body>();
    auto part = Make("Part", {2, 0, 0}, car);
    AddSolid(*part);
    part->SetActive(true);
    car->SetActive(true);
    body->hasWeight = false;
    body->SetVelocity({0, 0, 10});
    Pass(1);
    auto found = physics.Within({2, 10, 10}, 0.1f);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(&found[0]->Owner(), part);
    EXPECT_EQ(found[0]->AttachedTo(), body);
    part->SetParent(nullptr);  // without its parent, the part no longer moves
    Pass(1);
    EXPECT_THAT(part->Position(), IsNear(Vector3{2, 10, 10}, 0.5f));
    EXPECT_EQ(physics.Within(part->Position(), 0.1f).size(), 1u);
    EXPECT_EQ(found[0]->AttachedTo(), nullptr);
}

TEST_F(BodyTest, CollidersBelongToTheNearestOne) {
    auto ship = Thing("Ship", {0, 0, 0}), boat = Thing("Boat", {5, 0, 0});
    boat->Owner().SetParent(&ship->Owner());
    auto mast = Make("Mast", {0, 5, 0}, &ship->Owner());
    auto wood = AddSolid(*mast);
    mast->SetActive(true);
    Pass(0.02f);
    EXPECT_EQ(wood->AttachedTo(), ship);
    mast->SetParent(&boat->Owner());  // still below the ship
    Pass(0.02f);
    EXPECT_EQ(wood->AttachedTo(), boat);
}

TEST_F(BodyTest, CarriesWhatRidesOnItAndDoorsThatSwing) {
    auto car = Thing("Car", {0, 50, 0}, {2, 1, 4});
    car->hasWeight = false;
    car->SetVelocity({0, 0, 10});
    auto rider = Make("Rider", {0, 3, 0}, &car->Owner());
    rider->Add<Body>()->SetKinematic(true);
    AddSolid(*rider);
    rider->SetActive(true);
    auto hinge = Make("Hinge", {1, 0, 2}, &car->Owner()), door = Make("Door", {0, 0, -1}, hinge);
    AddSolid(*door, {0.1f, 1, 2});
    hinge->SetActive(true), door->SetActive(true);
    Pass(1);
    EXPECT_THAT(physics.Within({0, 53, 10}, 0.5f), testing::ElementsAre(rider->Find<Collider>()));
    EXPECT_TRUE(physics.Within({3, 50, 12}, 0.5f).empty());
    hinge->SetLocalEuler({0, -90, 0});
    Pass(0.02f);
    EXPECT_THAT(physics.Within({2, 50, 12}, 0.5f), testing::ElementsAre(door->Find<Collider>()));
}

TEST_F(BodyTest, TakesPushesOfEachKind) {
    struct Case {
        PushKind kind;
        float speed;
    };
    for (auto [kind, speed] : {Case{PushKind::Force, 0.1f}, {PushKind::Impulse, 5}, {PushKind::Speed, 10}}) {
        auto thing = Thing("Thing", {0, 100, 0}, {1, 1, 1}, Form::Box, 2);
        thing->hasWeight = false;
        thing->Push({10, 0, 0}, kind);
        Pass(0.02f);
        EXPECT_NEAR(thing->Velocity().x, speed, 1e-4f);
        thing->Owner().DestroyNow();
    }
}

TEST_F(BodyTest, LosesSpeedByItsDragWhateverItsSize) {
    auto slow = Thing("Slow", {0, 100, 0}), stopped = Thing("Stopped", {0, 100, 5});
    for (auto body : {slow, stopped}) body->hasWeight = false, body->SetVelocity({10, 0, 0});
    slow->drag = 0.5f;
    stopped->drag = 100;
    Pass(1);
    EXPECT_NEAR(slow->Velocity().x, 10 * std::exp(-0.5f), 0.05f);
    EXPECT_EQ(stopped->Velocity().x, 0);
}

TEST_F(BodyTest, SwitchesBetweenMovedAndMoving) {
    Floor();
    auto box = Thing("Box", {0, 5, 0});
    box->SetKinematic(true);
    Pass(1);
    EXPECT_EQ(box->Owner().Position().y, 5);
    box->SetKinematic(false);
    box->SetVelocity({1, 0, 0});
    Pass(0.5f);
    // The shown position may be one physics step behind.
    EXPECT_NEAR(box->Owner().Position().x, 0.5f, 0.021f);
    EXPECT_LT(box->Owner().Position().y, 4);

    box->SetKinematic(true);
    box->Owner().SetPosition({0, 50, 0});
    Pass(0.02f);
    box->Owner().SetPosition({1, 50, 0});  // a new position must not give the box a speed
    Pass(0.02f);
    box->SetKinematic(false);
    Pass(0.5f);
    EXPECT_NEAR(box->Owner().Position().x, 1, 0.001f);
}

/// The next physics step puts a body back to sleep if something has woken it, but not a body that was created
/// anew since then.
TEST_F(BodyTest, OneThatWasPutToSleepLeavesNothingBehind) {
    auto floor = Floor();
    auto putToSleep = [&](Body& lift) {
        lift.SetKinematic(true);
        Pass(0.02f);
        lift.Sleep();
        physics.Ignore(*lift.Owner().Find<Collider>(), *floor);
        lift.Sleep();
    };
    auto loosened = Thing("Loosened", {0, 5, 0}), gone = Thing("Gone", {5, 5, 0});
    putToSleep(*loosened);
    loosened->SetKinematic(false);
    Pass(0.5f);
    EXPECT_LT(loosened->Owner().Position().y, 4);
    putToSleep(*gone);
    gone->Owner().DestroyNow();
    Pass(0.02f);  // the sanitizers report if this step writes into freed memory
}

TEST_F(BodyTest, KinematicOnesPushWhatIsInTheirWay) {
    Floor();
    auto box = Thing("Box", {2, 0.5f, 0});
    auto plough = Thing("Plough", {0, 0.5f, 0});
    plough->SetKinematic(true);
    for (int i = 0; i < 100; ++i) {
        plough->Owner().SetPosition({i * 0.03f, 0.5f, 0});
        RunFrame();
    }
    EXPECT_GT(box->Owner().Position().x, 3.9f);
}

TEST_F(BodyTest, AShotMissesNoWall) {
    Standing("Wall", {0, 0, 20}, {10, 10, 0.1f});
    auto shot = Thing("Shot", {0, 0, 0}, {0.1f, 0.2f, 0.1f}, Form::Capsule, 0.1f);
    auto ear = shot->Owner().Add<Ear>();
    shot->isFast = true;
    shot->hasWeight = false;
    shot->SetVelocity({0, 0, 1000});
    Pass(0.2f);
    ASSERT_EQ(ear->hits.size(), 1u);
    EXPECT_EQ(ear->hits[0].other->Owner().Name(), "Wall");
    EXPECT_LT(shot->Owner().Position().z, 20);
}

TEST_F(BodyTest, IsShownEvenlyBetweenSteps) {
    for (int rate : {60, 144}) {
        PhysicsBed bed(rate);
        auto thing = bed.Thing("Thing", {0, 100, 0});
        thing->hasWeight = false;
        thing->SetVelocity({0, 0, 20});
        bed.Pass(0.5f);
        for (int i = 0; i < rate; ++i) {
            auto before = thing->Owner().Position().z;
            bed.RunFrame();
            EXPECT_NEAR(thing->Owner().Position().z - before, 20.0f / rate, 0.002f);
        }
    }
}

/// Where things are after 400 steps, to the last bit: boxes fall, and a car drives into them.
std::vector<Vector3> PileOfBoxes(int framesPerSecond) {
    PhysicsBed bed(framesPerSecond);
    bed.Floor();
    std::vector<Body*> boxes;
    for (int i = 0; i < 40; ++i)
        boxes.push_back(bed.Thing("Box", {(i % 3) * 0.6f, 1 + i * 0.7f, (i % 5) * 0.4f}));
    auto car = bed.Make("Car", {0, 0.6f, -15});
    boxes.push_back(car->Add<Body>());
    boxes.back()->SetMass(1500);
    bed.AddSolid(*car, {1.8f, 0.8f, 4})->center = {0, 0.2f, 0};
    for (auto [x, z] : {std::pair(-0.8f, 1.25f), {0.8f, 1.25f}, {-0.8f, -1.25f}, {0.8f, -1.25f}}) {
        auto wheel = bed.Make("Wheel", {x, 0, z}, car);
        wheel->Add<Wheel>()->motor = 500;
        wheel->SetActive(true);
    }
    car->SetActive(true);
    class Counter : public Component {
    public:
        void OnStep() override {
            if (++steps != 400) return;
            for (auto box : *boxes) places.push_back(box->Owner().Position());
        }
        int steps = 0;
        std::vector<Body*>* boxes = nullptr;
        std::vector<Vector3> places;
    };
    auto counter = bed.world.Create("Counter")->Add<Counter>();
    counter->boxes = &boxes;
    bed.Pass(8.5f);
    return counter->places;
}

TEST_F(BodyTest, FallsTheSameAtEachFrameRate) {
    auto expected = PileOfBoxes(50);
    ASSERT_EQ(expected.size(), 41u);
    EXPECT_GT(expected.back().z, -5);
    for (int rate : {25, 60, 144}) EXPECT_EQ(PileOfBoxes(rate), expected) << rate;
}

TEST_F(BodyTest, FallsAndLandsWithoutAnyMass) {
    Floor();
    auto thing = Thing("Thing", {0, 2, 0}, {1, 1, 1}, Form::Box, 0);
    Pass(3);
    EXPECT_THAT(thing->Owner().Position(), IsNear(Vector3{0, 0.5f, 0}, 0.02f));
}

TEST_F(BodyTest, ABlastThrowsWhatIsNear) {
    struct Case {
        float away, radius, speed;
    };
    for (auto& [away, radius, speed] : {Case{1, 5, 8}, {2, 5, 6}, {20, 5, 0}, {0, 0, 0}}) {
        auto thing = Thing("Thing", {away, 5, 0});
        thing->PushAway({0, 5, 0}, radius, 10, 0);
        EXPECT_THAT(thing->Velocity(), IsNear(Vector3{speed, 0, 0}, 0.05f));
        thing->Owner().DestroyNow();
    }
}

}  // namespace
}  // namespace platform
