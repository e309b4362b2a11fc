#include "game/world/people/Player.h"
#include "game/world/presence/DestroyByDistance.h"
#include "game/world/props/KinematicRigidbodyController.h"
#include "game/world/props/Placing.h"
#include "game/world/props/RandomChildActivator.h"
#include "platform/core/Random.h"
#include "platform/physics/Body.h"
#include "tests/game/GameTest.h"

namespace Game {

class PropsTest : public GameTest {
protected:
    /// Throws a box against the prop in the middle.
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

TEST_F(PropsTest, GoesWhenThePlayerHasLeftItBehind) {
    auto hero = World::Current().Create("Hero")->Add<Player>();
    Player::Instance = hero;
    Ref<SceneObject> litter = World::Current().Create("Litter");
    litter->Add<DestroyByDistance>();
    app.Advance(1900ms);
    EXPECT_TRUE(litter);
    hero->Owner().SetPosition({0, 0, 101});
    app.Advance(1100ms);
    EXPECT_FALSE(litter);
}

}  // namespace Game
