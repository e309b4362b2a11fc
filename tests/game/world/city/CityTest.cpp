#include <array>
#include <cmath>
#include <gmock/gmock.h>
#include <map>
#include <set>

#include "game/RegisterTypes.h"
#include "game/base/Static.h"
#include "game/world/city/City.h"
#include "game/world/city/TrafficLights.h"
#include "game/world/motion/FerrisWheel.h"
#include "game/world/motion/Sway.h"
#include "game/world/props/KinematicRigidbodyController.h"
#include "platform/app/App.h"
#include "platform/navigation/Navigation.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"

namespace Game {
namespace {

/// The city as it ships, in an application whose time stands still.
class CityTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        StaticState::ResetAll();
        AppSetup setup({});
        setup.time = std::make_unique<ManualTime>();
        app = std::make_unique<App>(std::move(setup));
        RegisterGameTypes(TypeRegistry::Instance());  // also registers the layers
        camera = World::Current().Create("Camera")->Add<Camera>();
        World::Current().Create("City")->Add<City>();
        LookFrom(CityMap::Current().Place("start")->at);
    }
    static void TearDownTestSuite() {
        camera = nullptr;
        app.reset();
        EXPECT_TRUE(DriveGround::Current->expired()) << "other scenes have other ways";
    }
    static void LookFrom(const Vector3& place) {
        camera->Owner().SetPosition(place);
        app->BeginFrame();
        app->EndFrame();
    }
    static float GroundAt(float x, float z) {
        auto hit = Physics::Current().Cast({{x, 100, z}, {0, -1, 0}, 200});
        return hit ? hit->point.y : -100;
    }

    static inline std::unique_ptr<App> app;
    static inline Ref<Camera> camera;
};

/// A gap as narrow as a rounding error lets the sky shine through, as a dotted line.
TEST_F(CityTest, SquaresOfTheGroundMeetExactly) {
    using Place = std::array<long, 3>;  // in millimetres
    std::map<Place, Vector3> corners;
    auto shared = 0, apart = 0;
    for (auto view : World::Current().FindAll<MeshView>(true)) {
        if (view->Owner().Name() != "ground") continue;
        auto isOnBorder = [](float at) { return std::abs(std::remainder(at, 64.0f)) < 0.001f; };
        std::set<Place> own;
        for (auto& vertex : view->mesh->vertices) {
            auto at = view->Owner().Position() + vertex.position;
            if (!isOnBorder(at.x) && !isOnBorder(at.z)) continue;
            Place key{std::lround(at.x * 1000), std::lround(at.y * 1000), std::lround(at.z * 1000)};
            if (!own.insert(key).second) continue;
            auto [known, isNew] = corners.emplace(key, at);
            shared += !isNew;
            apart += known->second != at;
        }
    }
    EXPECT_GT(shared, 1000);
    EXPECT_EQ(apart, 0);
}

TEST_F(CityTest, HasGroundBelowEveryLane) {
    for (auto& lane : CityMap::Current().lanes) {
        for (auto& point : lane.points) {
            auto hit = Physics::Current().Cast({point + Vector3{0, 2, 0}, {0, -1, 0}, 4});
            ASSERT_TRUE(hit) << point.x << ' ' << point.z;
            EXPECT_NEAR(hit->point.y, point.y, 0.25f) << point.x << ' ' << point.z;
        }
    }
    EXPECT_NEAR(GroundAt(-1200, 0), CityMap::Current().bed, 1e-3f);
}

TEST_F(CityTest, KeepsEverybodyInside) {
    Vector3 middle{0, 3, 0};
    for (auto degrees : {0, 60, 120, 180, 240, 300}) {
        auto way = Quaternion::AngleAxis(static_cast<float>(degrees), {0, 1, 0}) * Vector3{0, 0, 1};
        auto isStopped = [&](LayerMask layers) {
            auto met = Physics::Current().CastAll({middle, way, 900}, layers);
            return std::ranges::any_of(met,
                                       [](auto& hit) { return hit.collider->Owner().Name() == "Border"; });
        };
        EXPECT_TRUE(isStopped(Layers::All)) << degrees;
        EXPECT_FALSE(isStopped(LayerMask(1) << Layers::Default)) << "a camera there comes too close";
    }
}

TEST_F(CityTest, HousesAreSolidWhereTheyAreSeen) {
    struct Spot {
        const char* model;
        Vector3 place;  // in the model's space
        bool isSolid;
        const char* what;
    };
    auto things = CityThings::Current();
    for (auto& [model, place, isSolid, what] : std::initializer_list<Spot>{
             {"tower_round", {7.8f, 1, 0}, true, "its ground floor"},
             {"tower_round", {9, 1, 0}, false, "below its upper floors"},
             {"tower_slab", {0, 1, 5.8f}, false, "below its upper floors"},
             {"tank", {3.2f, 1, 3.2f}, true, "its round wall"},
             {"tank", {4, 1, 4}, false, "beside its round wall"},
             {"silos", {6.6f, 1, 2.2f}, false, "beside its round wall"},
             {"house_corner", {-6.4f, 1, 5.9f}, false, "beside its round corner"},
             {"house_villa", {5.5f, 1, 4.9f}, true, "the post of its porch"},
             {"hotel", {3.3f, 1, 7.7f}, true, "the post of its canopy"},
             {"workshop", {0, 1, 5.75f}, true, "its gate"},
             {"shop_market", {2.9f, 1, -4.3f}, true, "its air conditioner"},
         }) {
        auto thing = std::ranges::find(things->things, model, &CityThing::model);
        ASSERT_NE(thing, things->things.end()) << model;
        auto at = thing->at + thing->Rotation() * (place * thing->Scale());
        auto solids = Physics::Current().Within(at, 0.05f);
        EXPECT_EQ(
            std::ranges::count(solids, model, [](auto solid) -> auto& { return solid->Owner().Name(); }) > 0,
            isSolid)
            << model << ", " << what;
    }
}

TEST_F(CityTest, LeadsPeopleToAllItsPlaces) {
    auto& city = CityMap::Current();
    auto& walkable = *Navigation::Current().map;
    auto start = walkable.Nearest(city.Place("start")->at);
    ASSERT_TRUE(start);
    std::vector<Vector3> way;
    for (auto crowd : city.Places("crowd")) {
        for (auto spot : crowd->spots) {
            auto& at = city.walks[spot].at;
            auto end = walkable.Nearest(at);
            EXPECT_TRUE(end) << crowd->name << ' ' << spot;
            if (!end) continue;
            EXPECT_LT((end->place - at).Length(), 1) << crowd->name << ' ' << spot;
            EXPECT_TRUE(walkable.FindWay(*start, *end, way)) << crowd->name << ' ' << spot;
        }
    }
}

/// Checks parking places and roads.
TEST_F(CityTest, KnowsWhereACarGetsThrough) {
    auto current = DriveGround::Current->lock();
    ASSERT_TRUE(current);
    auto& ground = *current;
    auto isOpen = [&](const Vector3& at) {
        auto x = DriveGround::SquareAt(at.x), z = DriveGround::SquareAt(at.z);
        return ground.At(x, z) == DriveGround::Kind::Open;
    };
    for (auto& lane : CityMap::Current().lanes) {
        for (auto& point : lane.points) EXPECT_TRUE(isOpen(point)) << point.x << ' ' << point.z;
    }
    for (auto hall : {"town_hall", "needle_tower"}) EXPECT_FALSE(isOpen(CityMap::Current().Place(hall)->at));
}

TEST_F(CityTest, ShowsEachThingNearbyAndSkylinesFarAway) {
    auto houses = [] {
        return std::ranges::count_if(Scenery::Current().Meshes(),
                                     [](auto view) { return view->Owner().Name() == "house_row"; });
    };
    auto market = CityMap::Current().Place("clock_tower")->at;
    LookFrom(market);
    auto nearby = houses();
    EXPECT_GT(nearby, 0);
    EXPECT_LT(nearby, 40);
    LookFrom({440, 2, 0});
    EXPECT_EQ(houses(), 0);
    auto skylines = std::ranges::count_if(Scenery::Current().Meshes(),
                                          [](auto view) { return view->Owner().Name() == "skyline"; });
    EXPECT_GT(skylines, 100);
}

TEST_F(CityTest, LetsItsDataSayWhatLives) {
    auto wheels = World::Current().FindAll<FerrisWheel>(true);
    ASSERT_EQ(wheels.size(), 1u);
    EXPECT_EQ(wheels[0]->Owner().Children().size(), 12u);
    EXPECT_GT(World::Current().FindAll<Sway>(true).size(), 10u);

    auto posts = World::Current().FindAll<TrafficLights>(true);
    ASSERT_GT(posts.size(), 50u);
    LookFrom(posts[0]->Owner().Position());
    auto isLit = [](auto& material) { return material && material->glow == 1; };
    for (auto post : World::Current().FindAll<TrafficLights>())
        EXPECT_EQ(std::ranges::count_if(post->Find<MeshView>()->materials, isLit), 1);
}

TEST_F(CityTest, LetsVehiclesThrowDeckChairsAboutButNotBenches) {
    std::set<std::string> stopping;
    for (auto collider : World::Current().FindAll<Collider>()) {
        auto& solid = collider->Owner();
        EXPECT_TRUE(Physics::Current().DoLayersTouch(solid.Layer(), Layers::ByName("Player")))
            << solid.Name();
        if (!solid.Find<KinematicRigidbodyController>()) stopping.insert(solid.Name());
    }
    EXPECT_TRUE(stopping.contains("bench"));
    EXPECT_FALSE(stopping.contains("deck_chair"));
    EXPECT_FALSE(stopping.contains("street_lamp"));
}

TEST_F(CityTest, ShowsLooseThingsWhereTheyAreSolid) {
    auto props = World::Current().FindAll<KinematicRigidbodyController>();
    ASSERT_GT(props.size(), 500u);
    for (auto prop : props) {
        auto looks = prop->Owner().FindAllBelow<MeshView>(true);
        EXPECT_FALSE(looks.empty()) << prop->Owner().Name();
        auto size = prop->Find<Collider>()->size.Length();
        for (auto look : looks)
            EXPECT_LT((look->Owner().Position() - prop->Owner().Position()).Length(), size)
                << prop->Owner().Name();
    }
}

TEST_F(CityTest, LetsMachinesPushOverTreesButNotHouses) {
    auto solidOf = [](const char* name) -> SceneObject& {
        auto solids = World::Current().FindByName("Solids")->Children();
        return **std::ranges::find(solids, name, [](auto solid) { return solid->Name(); });
    };
    auto &tree = solidOf("tree"), &house = solidOf("house_row");
    constexpr float Car = 1500, Machine = 6000;  // kg
    auto& city = *City::Ins->Get();
    EXPECT_TRUE(city.PushOver(solidOf("hedge"), Car));
    EXPECT_FALSE(city.PushOver(tree, Car));
    EXPECT_TRUE(city.PushOver(tree, Machine));
    EXPECT_FALSE(city.PushOver(house, Machine));
    EXPECT_FALSE(house.Find<Body>());
    ASSERT_TRUE(tree.Find<Body>());
    EXPECT_FALSE(tree.Find<Body>()->IsKinematic());
    EXPECT_FALSE(tree.FindAllBelow<MeshView>(true).empty()) << "its looks fall with it";
    tree.Find<Body>()->SetVelocity({3, 0, 0});
    for (int i = 0; i < 500; ++i) Physics::Current().Step();
    EXPECT_TRUE(tree.Find<Body>()->IsAsleep()) << "it slides on";
    for (auto& kind : CityThings::Current()->models)
        EXPECT_TRUE(kind.alone || !(kind.rooted || kind.loose)) << kind.model << " would be back from afar";
}

TEST_F(CityTest, LetsBoardsFallInOnePiece) {
    std::vector<Collider*> parts;
    for (auto collider : World::Current().FindAll<Collider>()) {
        if (collider->Owner().Name() == "billboard") parts.push_back(collider);
    }
    ASSERT_GT(parts.size(), 3u);
    auto& post = parts[3]->Owner();
    constexpr float Car = 1500;  // kg
    EXPECT_TRUE(City::Ins->Get()->PushOver(post, Car));
    EXPECT_FALSE(City::Ins->Get()->PushOver(post, Car)) << "it has fallen";
    auto body = parts[3]->AttachedTo();
    ASSERT_TRUE(body);
    for (int i = 0; i < 4; ++i) EXPECT_EQ(parts[i]->AttachedTo(), body) << i;
    EXPECT_FALSE(body->Owner().FindAllBelow<MeshView>(true).empty()) << "its looks fall with it";
}

TEST_F(CityTest, LetsNobodyCrossWhileOthersDrive) {
    auto& lanes = CityMap::Current().lanes;
    auto a = std::ranges::find(lanes, 0, &CityLane::phase);
    auto b = std::ranges::find_if(
        lanes, [&](auto& lane) { return lane.junction == a->junction && lane.phase == 1; });
    ASSERT_NE(b, lanes.end());
    int greenA = 0, greenB = 0;
    for (int second = 0; second < 280; ++second) {
        auto first = TrafficLights::At(*a, second), other = TrafficLights::At(*b, second);
        greenA += first == TrafficLight::Green;
        greenB += other == TrafficLight::Green;
        EXPECT_TRUE(first == TrafficLight::Red || other == TrafficLight::Red) << second;
    }
    EXPECT_EQ(greenA, 100);
    EXPECT_EQ(greenB, 100);
}

}  // namespace
}  // namespace Game
