#include "platform/core/Math.h"
#include "platform/scene/AuthoredCalls.h"
#include "tests/platform/scene/SceneTest.h"
#include "tests/platform/scene/Witness.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace platform {
namespace {

struct Wheel {
    static void Describe(TypeBuilder<Wheel>& type) {
        type.Field<&Wheel::radius>().Field<&Wheel::axle>().Field<&Wheel::spare>();
    }
    float radius = 1;
    Ref<SceneObject> axle;
    std::shared_ptr<Wheel> spare;
    int turns = 0;  ///< run-time state, which is not copied
};

struct Paint {
    Color color;
};

class Car : public Component {
public:
    static void Describe(TypeBuilder<Car>& type) {
        type.Field<&Car::wheels>()
            .Field<&Car::byName>()
            .Field<&Car::engine>()
            .Field<&Car::road>()
            .Field<&Car::paint>()
            .Field<&Car::seat>()
            .Field<&Car::started>()
            .Field<&Car::horn>()
            .Method("Honk", &Car::Honk);
    }
    void OnCreate() override { wheelsAtCreation = wheels.size(); }
    void Honk() { ++honks; }

    std::vector<Wheel> wheels;
    OrderedMap<std::string, std::shared_ptr<Wheel>> byName;
    Ref<Car> engine;
    Ref<Car> road;
    std::shared_ptr<Paint> paint;
    std::optional<Vector3> seat;
    AuthoredCalls started;
    Signal<> horn;

    size_t wheelsAtCreation = 0;
    int honks = 0;
};

class ObjectCopierTest : public SceneTest {
protected:
    void SetUp() override { Witness::Taken(); }
};

TEST_F(ObjectCopierTest, CopiesAuthoredDataDeeplyAndLeadsReferencesIntoTheCopy) {
    auto road = world.Create("Road")->Add<Car>();
    auto original = world.Create("Car");
    original->SetTag("Fast");
    original->SetLocalPosition({1, 2, 3});
    auto axle = world.CreateInactive("Axle", original);
    auto engine = axle->Add<Car>();
    auto car = original->Add<Car>();
    car->engine = engine;
    car->road = road;
    car->paint = std::make_shared<Paint>();
    car->seat = Vector3{0, 1, 0};
    car->wheels.resize(2);
    car->wheels[1].axle = axle;
    car->wheels[1].radius = 3;
    car->wheels[1].turns = 9;
    car->wheels[1].spare = std::make_shared<Wheel>();
    car->byName["first"] = car->wheels[1].spare;
    car->started.calls.push_back({original, car, "Honk", {}});
    car->started.calls.push_back({road->Owner().World().FindByName("Road"), road, "Honk", {}});
    car->started.calls.push_back({axle, nullptr, "SetActive", {true}});
    bool isHeard = false;
    car->horn.Add([&] { isHeard = true; });

    auto copy = world.Copy(*original);
    EXPECT_EQ(copy->Name(), "Car(Clone)");
    EXPECT_EQ(copy->Tag(), "Fast");
    EXPECT_EQ(copy->LocalPosition(), (Vector3{1, 2, 3}));
    auto copiedAxle = copy->FindChild("Axle");
    ASSERT_TRUE(copiedAxle);
    EXPECT_FALSE(copiedAxle->IsActive());
    auto copied = copy->Find<Car>();
    ASSERT_TRUE(copied);
    EXPECT_EQ(copied->wheelsAtCreation, 2u);
    EXPECT_EQ(copied->engine, copiedAxle->Find<Car>());
    EXPECT_EQ(copied->road, road);
    EXPECT_EQ(copied->paint, car->paint);  // a type without described fields is a resource: copies share it
    EXPECT_EQ(copied->seat, car->seat);
    EXPECT_EQ(copied->wheels[1].axle, copiedAxle);
    EXPECT_EQ(copied->wheels[1].radius, 3);
    EXPECT_EQ(copied->wheels[1].turns, 0);
    EXPECT_NE(copied->wheels[1].spare, car->wheels[1].spare);
    EXPECT_EQ(copied->wheels[1].spare, copied->byName["first"]);
    copied->horn.Raise();
    EXPECT_FALSE(isHeard);

    copied->started.Run();
    EXPECT_EQ(copied->honks, 1);
    EXPECT_EQ(car->honks, 0);
    EXPECT_EQ(road->honks, 1);
    EXPECT_TRUE(copiedAxle->IsActive());
    EXPECT_FALSE(axle->IsActive());
}

TEST_F(ObjectCopierTest, CopyOfAnInactiveObjectRunsNothingUntilItIsActivated) {
    auto original = world.CreateInactive("Original");
    original->Add<Witness>();
    auto copy = world.Copy(*original);
    AdvanceFrames(1);
    EXPECT_THAT(Witness::Taken(), IsEmpty());
    copy->SetActive(true);
    EXPECT_THAT(Witness::Taken(), ElementsAre("Original(Clone) create", "Original(Clone) enable"));
}

TEST_F(ObjectCopierTest, AnObjectCanBeCopiedIntoItself) {
    auto original = world.Create("A");
    world.Create("B", original);
    world.Copy(*original, original);
    EXPECT_TRUE(original->FindChild("A(Clone)/B"));
    EXPECT_FALSE(original->FindChild("A(Clone)/A(Clone)"));
}

TEST_F(ObjectCopierTest, LongChainsOfSharedObjectsAreCopied) {
    auto car = world.Create("Car")->Add<Car>();
    auto& chain = car->byName["chain"] = std::make_shared<Wheel>();
    auto last = chain;
    for (int i = 0; i < 5000; ++i) last = last->spare = std::make_shared<Wheel>();
    last->spare = chain;  // a ring
    auto copy = world.Copy(car->Owner())->Find<Car>();
    last->spare = nullptr;
    int length = 0;
    auto first = copy->byName["chain"];
    for (last = first; last->spare != first; last = last->spare) ++length;
    EXPECT_EQ(length, 5000);
    last->spare = nullptr;
}

TEST_F(ObjectCopierTest, RingsOfReferencesEndWithTheirObjects) {
    auto a = world.Create("A")->Add<Car>();
    auto b = world.Create("B")->Add<Car>();
    a->engine = b;
    b->wheels.resize(1);
    b->wheels[0].spare = std::make_shared<Wheel>();
    b->wheels[0].spare->axle = &a->Owner();
    a->started.calls.push_back({&b->Owner(), b, "", {Ref<Car>(a)}});
    Ref<Car> held = b;
    a->Owner().DestroyNow();
    b->Owner().DestroyNow();
    EXPECT_TRUE(b->wheels[0].spare->axle.Held());
    AdvanceFrames(1);
    EXPECT_FALSE(held.Held()->wheels[0].spare->axle.Held());
}

}  // namespace
}  // namespace platform
