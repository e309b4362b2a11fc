#include "game/world/city/CityMap.h"
#include "game/world/spare/RandomVariation.h"
#include "game/world/spare/ScaleButton.h"
#include "game/world/spare/SkinnedSurfaceScatter.h"
#include "game/world/things/KinematicRigidbodyController.h"
#include "game/world/things/Placing.h"
#include "game/world/things/PoolWater.h"
#include "game/world/things/RandomChildActivator.h"
#include "game/world/things/Wading.h"
#include "platform/core/Random.h"
#include "platform/physics/Body.h"
#include "tests/game/GameTest.h"

namespace Game {

class PropsTest : public GameTest {
protected:
    /// A box that flies against the prop in the middle.
    void Throw(const std::string& tag, float mass, bool loosens) {
        auto object = World::Current().CreateInactive("Thrown");
        object->SetPosition({-2, 0, 0});
        object->SetTag(tag);
        object->Add<Collider>();
        auto body = object->Add<Body>();
        body->SetMass(mass);
        body->hasWeight = false;
        body->SetVelocity({10, 0, 0});
        if (loosens) object->Add<KinematicRigidbodyActivator>();
        object->SetActive(true);
        app.Advance(400ms);
        object->DestroyNow();
    }
    KinematicRigidbodyController& MakeProp(float mass) {
        auto object = World::Current().CreateInactive("Prop");
        object->Add<Collider>();
        if (mass > 0) {
            auto body = object->Add<Body>();
            body->SetMass(mass);
            body->SetKinematic(true);
        }
        auto prop = object->Add<KinematicRigidbodyController>();
        prop->addRigidbody = mass == 0;
        object->SetActive(true);
        app.Advance(20ms);
        return *prop;
    }
};

TEST_F(PropsTest, OnlyWhatIsHeavyEnoughOrAVehicleLoosensAProp) {
    struct {
        const char* tag;
        float mass, own;
        bool loosens, isLoose;
    } constexpr Cases[] = {
        {"", 100, 20, false, false},     {"", 10, 20, true, false},        {"", 20, 20, true, true},
        {"Vehicle", 1, 20, false, true}, {"Vehicle", 100, 0, false, true},
    };
    for (auto& test : Cases) {
        SCOPED_TRACE(Format("{0} {1} kg against {2} kg", test.tag, test.mass, test.own));
        auto& prop = MakeProp(test.own);
        Throw(test.tag, test.mass, test.loosens);
        ASSERT_TRUE(prop.Rigid());
        EXPECT_EQ(!prop.Rigid()->IsKinematic(), test.isLoose);
        EXPECT_EQ(prop.Rigid()->Mass(), test.own > 0 ? test.own : 10);
        prop.Owner().DestroyNow();
    }
}

TEST_F(PropsTest, PropsThatHangTogetherComeLooseTogether) {
    auto &one = MakeProp(5), &other = MakeProp(5);
    one.relatedKinematics = {&other};
    other.relatedKinematics = {&one};
    one.ActivateRigidBody();
    EXPECT_FALSE(other.Rigid()->IsKinematic());
}

TEST_F(PropsTest, StandsOnTheGroundButOnNoBody) {
    MakeProp(5).Owner().SetPosition({0, 2, 0});
    auto ground = World::Current().Create("Ground");
    ground->SetPosition({5, 0.5f, 0});
    ground->Add<Collider>();
    for (auto [x, height] : {std::pair{0.0f, 1.5f}, {5.0f, 1.25f}}) {
        auto object = World::Current().Create("Snapped");
        object->SetPosition({x, 1.5f, 0});
        object->Add<SnapToGround>()->hitPointOffset = {0, 0.25f, 0};
        app.Advance(20ms);
        EXPECT_EQ(object->Position().y, height);
    }
}

TEST_F(PropsTest, ShowsOneChild) {
    auto object = World::Current().CreateInactive("Variants");
    for (auto name : {"a", "b", "c"}) World::Current().Create(name, object);
    object->Add<RandomChildActivator>();
    Random::Current().Script({0.5});
    object->SetActive(true);
    std::string shown;
    for (auto child : object->Children()) shown += child->IsActive() ? child->Name() : "";
    EXPECT_EQ(shown, "b");
}

TEST_F(PropsTest, GrowsOnceAndStops) {
    auto object = World::Current().Create("Button");
    auto button = object->Add<ScaleButton>();
    button->animCurve.keys = {{0, 2, 0, 0}};
    button->PlayOnce();
    app.Advance(1s);
    EXPECT_EQ(object->LocalScale().x, 2);
    app.Advance(600ms);
    EXPECT_FALSE(button->IsEnabled());
    button->Reset();
    EXPECT_EQ(object->LocalScale().x, 1);
}

TEST_F(PropsTest, RipplesDriftAndBeginAgain) {
    auto object = World::Current().Create("Pool");
    auto view = object->Add<MeshView>();
    auto shared = std::make_shared<Material>();
    view->materials = {shared};
    auto pool = object->Add<PoolWater>();
    pool->TextureLayers = {{"_MainTex", {1, 1}, {-2, -2}, {}}};
    pool->yVal = 0.25f;
    app.Advance(400ms);
    auto& offset = view->materials[0]->drift[0];
    EXPECT_NEAR(offset.x, -0.8f, 0.05f);
    EXPECT_NEAR(offset.y, 0.4f, 0.05f);
    EXPECT_EQ(shared->drift[0], Vector2());  // others that wear it lie still
    app.Advance(700ms);
    EXPECT_NEAR(offset.y, 0.33f, 0.05f);
}

TEST_F(PropsTest, SpreadsRingsOnTheSeaWhileSomebodyStandsInIt) {
    auto sea = CityMap::Current().water;
    auto who = World::Current().Create("Bather");
    who->SetPosition({3, sea + 1, 4});
    auto wake = World::Current().Create("Wake", who);
    auto ring = wake->Add<PictureView>();
    wake->Add<Wading>();
    app.Advance(100ms);
    EXPECT_FALSE(ring->IsEnabled());
    who->SetPosition({5, sea - 0.5f, 6});
    app.Advance(100ms);
    EXPECT_TRUE(ring->IsEnabled());
    EXPECT_NEAR(wake->Position().y, sea, 0.1f);
    auto width = ring->size.x;
    app.Advance(100ms);
    EXPECT_GT(ring->size.x, width);
    who->SetPosition({5, sea, 6});
    app.Advance(100ms);
    EXPECT_FALSE(ring->IsEnabled());
}

TEST_F(PropsTest, StrewsOverASurfaceByItsSize) {
    auto object = World::Current().Create("Figure");
    auto scatter = object->Add<SkinnedSurfaceScatter>();
    Mesh mesh;
    for (auto& corner : {Vector3{0, 0, 0}, {0, 0, 1}, {1, 0, 0}, {10, 0, 0}, {10, 0, 3}, {13, 0, 0}})
        mesh.vertices.push_back({corner, {0, 1, 0}});
    mesh.indices = {0, 1, 2, 3, 4, 5};
    scatter->BuildTriangleCdf(mesh);
    Vector3 place, normal;
    for (auto [share, x] : {std::pair{0.05, 0.0f}, {0.2, 10.0f}}) {
        Random::Current().Script({share, 0, 0});
        scatter->SamplePointOnMesh(mesh, place, normal);
        EXPECT_EQ(place, (Vector3{x, 0, 0}));
        EXPECT_EQ(normal, (Vector3{0, 1, 0}));
    }
    mesh.indices = {0, 0, 0, 3, 3, 3};  // no surface at all
    scatter->BuildTriangleCdf(mesh);
    Random::Current().Script({0.9, 0, 0});
    scatter->SamplePointOnMesh(mesh, place, normal);
    EXPECT_EQ(place, Vector3());
    mesh.indices.clear();
    scatter->BuildTriangleCdf(mesh);
    scatter->SamplePointOnMesh(mesh, place, normal);  // nowhere to be found, and nothing breaks
}

}  // namespace Game
