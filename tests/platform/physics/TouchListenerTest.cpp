#include "platform/physics/TouchListener.h"
#include "tests/platform/physics/PhysicsTest.h"

namespace platform {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class TouchTest : public PhysicsTest {
protected:
    Ear* Listen(Component& component) { return component.Owner().Add<Ear>(); }
};

TEST_F(TouchTest, AHitTellsHowTheyMet) {
    Listen(*Floor());
    auto ball = Thing("Ball", {2, 5.5f, 0}, {1, 1, 1}, Form::Ball, 10);
    auto ear = Listen(*ball);
    Pass(2);
    EXPECT_THAT(Ear::Taken(), ElementsAre("Floor hits Ball", "Ball hits Floor"));
    ASSERT_EQ(ear->hits.size(), 1u);
    auto& hit = ear->hits[0];
    EXPECT_EQ(hit.mine->Owner().Name(), "Ball");
    EXPECT_THAT(hit.speed, IsNear(Vector3{0, 9.9f, 0}, 0.3f));  // speed of the floor relative to the ball
    EXPECT_NEAR(hit.impulse, 99, 4);
    ASSERT_EQ(hit.Points().size(), 1u);
    EXPECT_THAT(hit.Points()[0].normal, IsNear(Vector3{0, 1, 0}, 0.01f));
    EXPECT_THAT(hit.Points()[0].place, IsNear(Vector3{2, 0, 0}, 0.2f));
    EXPECT_GT(ear->touching, 40);
}

TEST_F(TouchTest, LandingOnItsCornersIsFewHits) {
    Floor();
    auto box = Thing("Box", {0, 3, 0});
    box->Owner().SetLocalEuler({20, 0, 30});
    auto ear = Listen(*box);
    Pass(4);
    EXPECT_GE(ear->hits.size(), 1u);
    EXPECT_LE(ear->hits.size(), 4u);
}

TEST_F(TouchTest, ZonesNoticeWhoPasses) {
    auto zone = Listen(*Zone("Zone", {0, 0, 0}, {4, 4, 4}));
    auto ball = Thing("Ball", {0, 5, 0}, {0.5f, 0.5f, 0.5f}, Form::Ball);
    Listen(*ball);
    Pass(2);
    EXPECT_THAT(Ear::Taken(),
                ElementsAre("Zone meets Ball", "Ball meets Zone", "Zone leaves Ball", "Ball leaves Zone"));
    EXPECT_GT(zone->inside, 10);
    EXPECT_LT(ball->Owner().Position().y, -10);
}

TEST_F(TouchTest, ZonesTellOfThoseWhoSleepInThem) {
    Floor();
    auto zone = Listen(*Zone("Zone", {0, 0, 0}, {4, 4, 4}));
    auto box = Thing("Box", {0, 0.5f, 0});
    Pass(5);
    ASSERT_TRUE(box->IsAsleep());
    zone->inside = 0;
    Pass(1);
    EXPECT_EQ(zone->inside, 50);
    Ear::Taken();
    zone->Find<Collider>()->SetEnabled(false);  // leaves silently, and meets it anew
    Pass(0.1f);
    EXPECT_THAT(Ear::Taken(), IsEmpty());
    zone->Find<Collider>()->SetEnabled(true);
    Pass(0.1f);
    EXPECT_THAT(Ear::Taken(), ElementsAre("Zone meets Box"));
}

TEST_F(TouchTest, AMovedZoneNoticesWhatStandsStill) {
    Standing("Wall", {0, 0, 10}, {4, 4, 1});
    Zone("Other", {0, 0, 10}, {1, 1, 1});  // the wall and this zone have no body, so neither moves
    auto car = Make("Car", {0, 0, 0});
    car->Add<Body>()->SetKinematic(true);
    AddSolid(*car);
    auto feeler = Make("Feeler", {0, 0, 2}, car);
    AddSolid(*feeler)->isZone = true;
    feeler->Add<Ear>();
    feeler->SetActive(true);
    car->SetActive(true);
    Pass(0.1f);
    EXPECT_THAT(Ear::Taken(), IsEmpty());  // parts of one car don't report touches with each other
    car->SetPosition({0, 0, 8});
    Pass(0.1f);
    EXPECT_THAT(Ear::Taken(), ElementsAre("Feeler meets Wall", "Feeler meets Other"));
    car->SetPosition({0, 0, 0});
    Pass(0.1f);
    EXPECT_THAT(Ear::Taken(), ElementsAre("Feeler leaves Wall", "Feeler leaves Other"));
}

/// Two listeners are on the zone and one is on the ball. The first listener runs `act` inside its callback.
struct Deed {
    const char* name;
    std::function<void(Ear& me, Collider& other)> act;
    std::vector<std::string> heard;
};
void PrintTo(const Deed& deed, std::ostream* out) { *out << deed.name; }

class DeedTest : public TouchTest, public testing::WithParamInterface<Deed> {};

TEST_P(DeedTest, NobodyHearsMoreOfATouchThatEnded) {
    auto zone = Zone("Zone", {0, 0, 0}, {4, 4, 4});
    auto first = Listen(*zone);
    Listen(*zone);
    Listen(*Thing("Ball", {0, 3, 0}, {0.5f, 0.5f, 0.5f}, Form::Ball));
    first->act = [&](Ear& me, Collider& other) {
        first->act = nullptr;
        GetParam().act(me, other);
    };
    Pass(0.6f);
    EXPECT_EQ(Ear::Taken(), GetParam().heard);
    Pass(1);
}

INSTANTIATE_TEST_SUITE_P(
    Each, DeedTest,
    testing::Values(
        Deed{"DestroysOther", [](Ear&, Collider& other) { other.Owner().DestroyNow(); }, {"Zone meets Ball"}},
        Deed{"DestroysItself", [](Ear& me, Collider&) { me.Owner().DestroyNow(); }, {"Zone meets Ball"}},
        Deed{"DisablesCollider", [](Ear&, Collider& other) { other.SetEnabled(false); }, {"Zone meets Ball"}},
        Deed{"DeactivatesOther",
             [](Ear&, Collider& other) { other.Owner().SetActive(false); },
             {"Zone meets Ball"}},
        Deed{"MarksOther",  // the object exists until the end of the frame
             [](Ear&, Collider& other) { other.Owner().Destroy(); },
             {"Zone meets Ball", "Zone meets Ball", "Ball meets Zone"}},
        Deed{"Throws",
             [](Ear&, Collider&) { throw std::runtime_error("On purpose."); },
             {"Zone meets Ball", "Zone meets Ball", "Ball meets Zone"}}),
    [](auto& info) { return std::string(info.param.name); });

TEST_F(TouchTest, IgnoredPairsAndLayersPassThrough) {
    auto floor = Floor();
    floor->Owner().SetLayer(3);
    auto ignored = Thing("Ignored", {0, 2, 0}), other = Thing("Other", {5, 2, 0}),
         solid = Thing("Solid", {9, 2, 0});
    other->Owner().SetLayer(4);
    physics.SetLayersTouch(3, 4, false);
    physics.Ignore(*floor, *ignored->Find<Collider>());
    Pass(2);
    EXPECT_LT(ignored->Owner().Position().y, -5);
    EXPECT_LT(other->Owner().Position().y, -5);
    EXPECT_GT(solid->Owner().Position().y, 0);
    physics.Ignore(*floor, *solid->Find<Collider>());  // while the two touch
    Pass(1);
    EXPECT_LT(solid->Owner().Position().y, -2);
}

TEST_F(TouchTest, WhatIsNotYetActiveCanBeIgnored) {
    auto shot = Make("Shot", {0, 3, 0}), other = Make("Other", {5, 3, 0});
    for (auto object : {shot, other}) object->Add<Body>(), AddSolid(*object);
    auto floor = Floor();
    physics.Ignore(*shot->Find<Collider>(), *floor);
    shot->SetActive(true);
    other->SetActive(true);
    Pass(2);
    EXPECT_LT(shot->Position().y, -5);
    EXPECT_GT(other->Position().y, 0);
}

TEST_F(TouchTest, PartsOfABodyCanBeIgnoredOneByOne) {
    auto floor = Floor();
    auto thing = Make("Thing", {0, 2, 0});
    thing->Add<Body>();
    auto upper = AddSolid(*thing), lower = AddSolid(*thing);
    upper->center = {0, 1, 0};
    thing->SetActive(true);
    physics.Ignore(*floor, *lower);
    Pass(3);
    EXPECT_NEAR(thing->Position().y, -0.5f, 0.05f);
}

TEST_F(TouchTest, WhoGrowsInAZoneEntersOnce) {
    auto zone = Zone("Zone", {0, 0, 0}, {3, 3, 3});
    auto thing = Thing("Thing", {0, 0, 0});
    thing->hasWeight = false;
    thing->Owner().Add<Ear>();
    for (int i = 0; i < 10; ++i) {
        auto scale = 1 + 0.05f * static_cast<float>(i);
        (i % 2 ? zone->Owner() : thing->Owner()).SetLocalScale({scale, scale, scale});
        RunFrame();
    }
    EXPECT_THAT(Ear::Taken(), testing::ElementsAre("Thing meets Zone"));
}

}  // namespace
}  // namespace platform
