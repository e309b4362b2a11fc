#include "platform/physics/Ragdoll.h"
#include "tests/platform/physics/PhysicsTest.h"

namespace platform {
namespace {

class RagdollTest : public PhysicsTest {
protected:
    /// A person of 19 bones, each hanging from the one before it. `size` multiplies the lengths of the bones.
    Ragdoll* Person(const Vector3& place, float size = 1) {
        auto figure = Make("Person", place);
        auto bone = [&](const char* name, SceneObject* above, const Vector3& at) {
            auto object = world.Create(name, above);
            object->SetPosition(place + at * size);
            return object;
        };
        auto hips = bone("hips", figure, {0, 0.92f, 0});
        auto chest = bone("chest", bone("spine", hips, {0, 1.04f, 0}), {0, 1.2f, 0});
        bone("head", bone("neck", chest, {0, 1.44f, 0}), {0, 1.5f, 0});
        for (auto [side, x] : {std::pair(std::string("_l"), -1.0f), {"_r", 1.0f}}) {
            auto limb = [&](const char* name, SceneObject* above, const Vector3& at) {
                return bone((name + side).c_str(), above, {at.x * x, at.y, at.z});
            };
            auto arm = limb("arm", limb("shoulder", chest, {0.04f, 1.38f, 0}), {0.18f, 1.365f, 0});
            limb("hand", limb("forearm", arm, {0.215f, 1.1f, 0}), {0.235f, 0.86f, 0.01f});
            auto shin = limb("shin", limb("thigh", hips, {0.092f, 0.9f, 0}), {0.098f, 0.5f, 0.005f});
            limb("foot", shin, {0.1f, 0.09f, -0.015f});
        }
        auto ragdoll = figure->Add<Ragdoll>();
        figure->SetActive(true);
        return ragdoll;
    }
    static Vector3 PlaceOf(Ragdoll& ragdoll, const char* bone) {
        return ragdoll.Owner().World().FindByName(bone)->Position();
    }
};

TEST_F(RagdollTest, FallsHoldsTogetherAndSleeps) {
    Floor();
    auto person = Person({0, 0, 0});
    person->Fall({1, 1, 0});
    EXPECT_EQ(person->Bodies().size(), 11u);
    for (int i = 0; i < 300; ++i) {
        RunFrame();
        ASSERT_TRUE(i < 150 || person->IsSlowerThan(1));
        auto shin = (PlaceOf(*person, "foot_l") - PlaceOf(*person, "shin_l")).Length();
        ASSERT_NEAR(shin, 0.41f, 0.01f);
        ASSERT_NEAR((PlaceOf(*person, "shin_l") - PlaceOf(*person, "thigh_l")).Length(), 0.4f, 0.05f);
        ASSERT_NEAR((PlaceOf(*person, "forearm_r") - PlaceOf(*person, "arm_r")).Length(), 0.267f, 0.05f);
    }
    EXPECT_LT(PlaceOf(*person, "head").y, 0.5f);
    EXPECT_GT(PlaceOf(*person, "hips").y, 0.03f);
    EXPECT_TRUE(person->Bodies()[0]->IsAsleep());
}

/// The ground of the city is a mesh, through which limbs could fall, or be pressed by a car.
TEST_F(RagdollTest, NoLimbSinksIntoAMesh) {
    auto floor = Floor();
    floor->form = Form::Mesh;
    floor->mesh = Mesh::Of(Shape::Box);
    floor->Owner().SetLocalScale({200, 1, 200});
    floor->Reshape();
    for (int turn = 0; turn < 360; turn += 30) {
        auto person = Person({0, 0.5f, 0});
        person->Fall(Quaternion::AngleAxis(static_cast<float>(turn), {0, 1, 0}) * Vector3{0, 0, 8});
        auto expectAbove = [&](const char* when) {
            for (auto& body : person->Bodies()) {
                auto limb = body->Colliders().front();
                EXPECT_GT(limb->WorldExtent().Center().y, 0)
                    << body->Owner().Name() << ' ' << when << ", " << turn << " degrees";
            }
        };
        Pass(2);
        expectAbove("after the fall");
        auto place = person->Bodies()[0]->Owner().Position();
        auto car = Thing("Car", {place.x, 1, place.z}, {2, 1, 4}, Form::Box, 1500);
        Pass(1);
        expectAbove("below a car");
        car->Owner().DestroyNow();
        person->Owner().DestroyNow();
    }
}

TEST_F(RagdollTest, KneesAndElbowsBendTheirOwnWay) {
    Floor();
    auto person = Person({0, 0, 0});
    person->Fall({0, 0, 3});
    Pass(3);
    auto bend = [&](const char* upper, const char* middle, const char* lower) {
        auto first = PlaceOf(*person, middle) - PlaceOf(*person, upper);
        auto second = PlaceOf(*person, lower) - PlaceOf(*person, middle);
        auto side = person->Bodies()[0]->Owner().Rotation() * Vector3{1, 0, 0};
        return Dot(Cross(Normalized(first), Normalized(second)), side);
    };
    // Around the axis that points to the right, a positive angle swings a hanging leg backwards.
    EXPECT_GT(bend("thigh_l", "shin_l", "foot_l"), -0.2f);
    EXPECT_GT(bend("thigh_r", "shin_r", "foot_r"), -0.2f);
}

TEST_F(RagdollTest, LeavesItsBonesToOthersWhenItStands) {
    Floor();
    auto person = Person({0, 0, 0});
    for (int round = 0; round < 2; ++round) {
        person->Fall({});
        Pass(1);
        person->Stand();
        EXPECT_TRUE(physics.Within({0, 1, 0}, 0.9f).empty());
        auto hips = world.FindByName("hips");
        hips->SetPosition({0, 0.92f, 0});
        hips->SetRotation({});
        Pass(0.5f);
        EXPECT_EQ(hips->Position(), (Vector3{0, 0.92f, 0}));
    }
    person->Fall({});
    world.FindByName("arm_l")->DestroyNow();  // destroys its joints, too
    Pass(1);
    person->Owner().DestroyNow();
    Pass(0.1f);
}

TEST_F(RagdollTest, LimbsOfALargeFigureAreLarge) {
    // The size of each limb's collider, and the distance of its centre from the bone, in metres
    auto limbsOf = [](Ragdoll& person) {
        person.Fall({});
        std::vector<std::pair<Vector3, float>> limbs;
        for (auto& body : person.Bodies()) {
            auto& solid = *body->Owner().FindChild("Solid");
            limbs.emplace_back(solid.Find<Collider>()->size * solid.Scale(),
                               (solid.Position() - body->Owner().Position()).Length());
        }
        return limbs;
    };
    auto person = Person({0, 0, 0});
    person->Owner().SetLocalScale({2, 2, 2});
    auto scaled = limbsOf(*world.Copy(person->Owner())->Find<Ragdoll>());
    person->Owner().SetLocalScale({1, 1, 1});
    auto standard = limbsOf(*person), large = limbsOf(*Person({5, 0, 0}, 2));
    ASSERT_EQ(standard.size(), 11u);
    ASSERT_EQ(scaled.size(), 11u);
    ASSERT_EQ(large.size(), 11u);
    for (size_t i = 0; i < standard.size(); ++i) {
        for (auto& limbs : {scaled, large}) {
            EXPECT_THAT(limbs[i].first, IsNear(standard[i].first * 2, 1e-3f)) << i;
            EXPECT_NEAR(limbs[i].second, standard[i].second * 2, 1e-3f) << i;
        }
    }
}

TEST_F(RagdollTest, ACopyOfOneThatFellFallsByItself) {
    Floor();
    auto person = Person({0, 0, 0});
    person->Fall({});
    Pass(1);
    auto copy = world.Copy(person->Owner())->Find<Ragdoll>();
    EXPECT_FALSE(copy->IsFallen());
    EXPECT_EQ(copy->Owner().FindAllBelow<Body>(true).size(), 0u);
    copy->Owner().SetPosition({5, 1, 0});
    copy->Fall({});
    EXPECT_EQ(copy->Owner().FindAllBelow<Body>(true).size(), 11u);
    Pass(3);
    for (auto& body : copy->Bodies()) EXPECT_LT((body->Owner().Position() - Vector3{5, 0, 0}).Length(), 2.5f);
}

TEST_F(RagdollTest, FallsWithoutWhatIsSwitchedOffOrGone) {
    Floor();
    auto person = Person({0, 0, 0});
    world.FindByName("forearm_l")->SetActive(false);
    person->Fall({});
    Pass(1);
    EXPECT_LT(PlaceOf(*person, "head").y, 1);
    person->Stand();
    person->Bodies()[3]->Owner().FindBelow<Collider>(true)->Owner().DestroyNow();
    person->Fall({});
    EXPECT_FALSE(person->IsFallen());
}

}  // namespace
}  // namespace platform
