/*
 * Checks references that keep an object's memory, weak ones that don't, and services that can be
 * reached through their type. Destroying an object and freeing it are two events: from the first
 * on, references read as none, while the memory stays until the last Ref lets go. A counter of
 * living cars tells the two apart.
 */
#include <gtest/gtest.h>

#include "platform/core/Reachable.h"
#include "platform/core/Ref.h"

namespace platform {
namespace {

// Not an Object itself, so a Ref to it has to find the car's object behind the interface.
struct Steerable {
    virtual ~Steerable() = default;
    int wheel = 0;
};

class Car : public Object, public Steerable {
public:
    explicit Car(int& living) : living(living) { ++living; }
    ~Car() override { --living; }
    void Destroy() { MarkDestroyed(); }
    int speed = 50;

private:
    // Belongs to the test and has to outlive the car, whose destructor counts it down.
    int& living;
};

TEST(RefTest, ReadsAsNoneFromTheDestructionOnAndKeepsTheFields) {
    int living = 0;
    {
        Ref<Car> car = new Car(living);
        Ref<Steerable> interface = car;
        Ref<Object> object = car;
        EXPECT_TRUE(interface);
        EXPECT_EQ(interface.Get(), car.Get());

        car->Destroy();
        EXPECT_FALSE(car);
        EXPECT_FALSE(interface);
        EXPECT_EQ(object, nullptr);
        // Held() still gives the pointer after the destruction, unlike Get(), and Living() filters
        // it.
        EXPECT_EQ(Living(car.Held()), nullptr);
        EXPECT_EQ(car.Held()->speed, 50);

        car = nullptr;
        object = nullptr;
        EXPECT_EQ(living, 1);
        interface.Held()->wheel = 1;  // the interface alone keeps the memory
    }
    EXPECT_EQ(living, 0);
}

TEST(RefTest, SurvivesAssignmentToItself) {
    int living = 0;
    Ref<Car> car = new Car(living);
    auto& same = car;
    // This is the one reference to the car. If the assignment let go before it took hold, the car
    // would be freed here.
    car = same;
    EXPECT_EQ(living, 1);
    EXPECT_TRUE(car);
}

TEST(WeakRefTest, KeepsNoMemoryAndReadsAsNoneFromTheDestructionOn) {
    int living = 0;
    WeakRef<Steerable> destroyed, released, never;
    {
        Ref<Car> car = new Car(living), other = new Car(living);
        destroyed = car;
        released = other;
        EXPECT_EQ(destroyed.Get(), car.Get());
        car->Destroy();
        EXPECT_FALSE(destroyed);
        // Made from an object that is already destroyed, so it reads as none from its beginning.
        never = WeakRef<Steerable>(car.Held());
        EXPECT_FALSE(never);
        EXPECT_TRUE(released);
    }
    // The weak references are still there, yet both cars are freed; below they must answer without
    // the cars' memory.
    EXPECT_EQ(living, 0);
    EXPECT_FALSE(destroyed);
    EXPECT_EQ(released, nullptr);
}

struct Service : Reachable<Service> {};

TEST(ReachableTest, TheNewestIsCurrentInWhateverOrderTheyEnd) {
    EXPECT_THROW(Service::Current(), NotSupportedError);
    auto first = std::make_unique<Service>();
    auto second = std::make_unique<Service>();
    EXPECT_EQ(&Service::Current(), second.get());
    // An application is restarted like this: the new service is created before the old one ends.
    first = std::make_unique<Service>();
    EXPECT_EQ(&Service::Current(), first.get());
    // The current one ends, so the next newest takes its place, though it is older than the one
    // that ended.
    first.reset();
    EXPECT_EQ(&Service::Current(), second.get());
    second.reset();
    EXPECT_FALSE(Service::Exists());
}

}  // namespace
}  // namespace platform
