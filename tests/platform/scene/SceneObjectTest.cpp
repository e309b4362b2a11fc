#include "platform/scene/Layers.h"
#include "platform/scene/SceneObject.h"
#include "tests/platform/scene/SceneTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace platform {

void PrintTo(const Vector3& v, std::ostream* out) { *out << '(' << v.x << ", " << v.y << ", " << v.z << ')'; }

namespace {

MATCHER_P3(IsNear, x, y, z, "") {
    return std::abs(arg.x - x) < 1e-4f && std::abs(arg.y - y) < 1e-4f && std::abs(arg.z - z) < 1e-4f;
}

class IOpenable {
public:
    virtual ~IOpenable() = default;
};
class Door : public Component, public IOpenable {};
class HeavyDoor : public Door {};
class Lamp : public Component {};

class SceneObjectTest : public SceneTest {
protected:
    std::vector<std::string> NamesBelow(const SceneObject& object) {
        std::vector<std::string> names;
        for (auto child : object.Children()) names.push_back(child->Name());
        return names;
    }
};

TEST_F(SceneObjectTest, KeepsItsChildrenInOrder) {
    auto top = world.Create("Top");
    auto a = world.Create("A", top);
    auto b = world.Create("B", top);
    auto c = world.Create("C", top);
    c->SetPlaceAmongSiblings(0);
    EXPECT_THAT(NamesBelow(*top), ElementsAre("C", "A", "B"));
    c->SetPlaceAmongSiblings(99);
    EXPECT_THAT(NamesBelow(*top), ElementsAre("A", "B", "C"));
    a->DestroyNow();
    EXPECT_EQ(c->PlaceAmongSiblings(), 1);
    b->SetParent(nullptr);
    EXPECT_THAT(NamesBelow(*top), ElementsAre("C"));
    b->SetParent(top);
    EXPECT_THAT(NamesBelow(*top), ElementsAre("C", "B"));
    EXPECT_THROW(top->SetParent(b), ArgumentError);
    EXPECT_THROW(top->SetParent(top), ArgumentError);
}

TEST_F(SceneObjectTest, FindsChildrenByPath) {
    auto top = world.Create("Top");
    world.Create("A", top);
    auto second = world.CreateInactive("A", top);
    auto wanted = world.Create("B", second);
    EXPECT_EQ(top->FindChild("A/B"), wanted);
    EXPECT_EQ(top->FindChild("B"), nullptr);
    EXPECT_EQ(top->FindChild(""), nullptr);
}

TEST_F(SceneObjectTest, PoseInTheWorldFollowsEverythingAbove) {
    auto top = world.Create("Top");
    auto child = world.Create("Child", top);
    child->SetLocalPosition({0, 0, 2});
    auto before = child->PoseVersion();
    EXPECT_EQ(child->PoseVersion(), before);
    top->SetPosition({1, 0, 0});
    top->SetLocalEuler({0, 90, 0});
    top->SetLocalScale({1, 1, 3});
    EXPECT_NE(child->PoseVersion(), before);
    EXPECT_THAT(child->Position(), IsNear(7, 0, 0));  // left-handed: forward turned by 90 degrees is right
    EXPECT_THAT(child->Scale(), IsNear(1, 1, 3));
    child->SetPosition({1, 5, 0});
    EXPECT_THAT(child->LocalPosition(), IsNear(0, 5, 0));
    before = child->PoseVersion();
    top->SetLocalScale({1, 1, 3});
    EXPECT_EQ(child->PoseVersion(), before);
}

TEST_F(SceneObjectTest, ReparentingKeepsEitherPose) {
    auto top = world.Create("Top");
    top->SetPosition({10, 0, 0});
    top->SetLocalScale({2, 2, 2});
    top->SetLocalEuler({0, 90, 0});
    auto object = world.Create("Object");
    object->SetPosition({1, 2, 3});
    object->SetParent(top);
    EXPECT_THAT(object->Position(), IsNear(1, 2, 3));
    EXPECT_THAT(object->Rotation().ToEuler(), IsNear(0, 0, 0));
    EXPECT_THAT(object->LocalScale(), IsNear(0.5f, 0.5f, 0.5f));
    object->SetParent(nullptr);
    EXPECT_THAT(object->LocalPosition(), IsNear(1, 2, 3));
    object->SetParent(top, false);
    EXPECT_THAT(object->LocalPosition(), IsNear(1, 2, 3));
    EXPECT_THAT(object->Position(), IsNear(16, 4, -2));
}

TEST_F(SceneObjectTest, WhoeverIsToldOfALeaveCannotMakeARing) {
    struct Clinging : Component {
        void OnMoved(SceneObject& object, Movement movement) override {
            if (movement == Movement::Leaving) wanted->SetParent(&object);
        }
        SceneObject* wanted = nullptr;
    };
    auto object = world.Create("Object"), other = world.Create("Other");
    object->Add<Clinging>()->wanted = other;
    object->SetParent(other);
    EXPECT_EQ(other->Parent(), object);
    EXPECT_EQ(object->Parent(), nullptr);
}

TEST_F(SceneObjectTest, FindsComponentsByClassAndInterface) {
    auto top = world.Create("Top");
    auto lamp = top->Add<Lamp>();
    auto hidden = world.CreateInactive("Hidden", top);
    auto hiddenDoor = hidden->Add<Door>();
    auto shown = world.Create("Shown", top);
    auto door = shown->Add<HeavyDoor>();

    EXPECT_EQ(top->Find<Door>(), nullptr);
    EXPECT_EQ(shown->FindUpward<Lamp>(), lamp);
    EXPECT_EQ(top->FindBelow<IOpenable>(), door);
    EXPECT_EQ(top->FindBelow<Door>(true), hiddenDoor);
    EXPECT_THAT(top->FindAllBelow<Door>(true), ElementsAre(hiddenDoor, door));
    EXPECT_EQ(hidden->FindBelow<Door>(), nullptr);
    EXPECT_THAT(world.FindAll<Door>(), ElementsAre(door));
    EXPECT_EQ(world.FindAny<IOpenable>(true), hiddenDoor);
    EXPECT_EQ(world.FindByName("Hidden"), nullptr);
    EXPECT_EQ(world.FindByName("Shown"), shown);
}

TEST_F(SceneObjectTest, DestroysAllThatIsBelow) {
    Ref<SceneObject> top = world.Create("Top");
    Ref<SceneObject> child = world.Create("Child", top);
    Ref<Lamp> lamp = child->Add<Lamp>();
    Ref<Component> lampToo = lamp;
    top->Destroy();
    EXPECT_TRUE(lamp);
    AdvanceFrames(1);
    EXPECT_FALSE(top || child || lamp || lampToo);
    EXPECT_EQ(world.FindByName("Top"), nullptr);
    EXPECT_EQ(lamp.Held()->Owner().Name(), "Child");
    EXPECT_THROW(top.Held()->Add<Lamp>(), ArgumentError);
}

TEST_F(SceneObjectTest, KnowsLayersByNumberAndName) {
    auto object = world.Create("Object");
    object->SetLayer(Layers::ByName("UI"));
    EXPECT_EQ(object->Layer(), Layers::Ui);
    EXPECT_THROW(object->SetLayer(32), ArgumentOutOfRangeError);
    Layers::SetName(31, "Ghosts");
    EXPECT_EQ(Layers::ByName("Ghosts"), 31);
    EXPECT_EQ(Layers::ByName(""), -1);
}

}  // namespace
}  // namespace platform
