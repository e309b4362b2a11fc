#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "sdk/util/ObjectPools.h"
#include "tests/support/TestApp.h"

using namespace Veltrane;
using namespace std::chrono_literals;

namespace {

struct Spark : Component {};

class ObjectPoolTest : public testing::Test {
protected:
    using Element = std::shared_ptr<int>;
    ObjectPool<Element> pool{[this] { return std::make_shared<int>(++made); }, [this](auto&) { ++destroyed; },
                             [this](auto&) { ++reset; }};
    int made = 0, destroyed = 0, reset = 0;

    void ExpectCounts(int count, int active, int inactive) {
        EXPECT_EQ(pool.Count(), count);
        EXPECT_EQ(pool.Active(), active);
        EXPECT_EQ(pool.Inactive(), inactive);
    }
};

TEST_F(ObjectPoolTest, UsesElementsAgain) {
    auto element = pool.Get();
    ExpectCounts(1, 1, 0);
    pool.Release(element);
    ExpectCounts(1, 0, 1);
    pool.Release(element);
    pool.Release(std::make_shared<int>(5));
    ExpectCounts(1, 0, 1);
    EXPECT_EQ(pool.Get(), element);
    EXPECT_EQ(made, 1);
    EXPECT_EQ(reset, 1);
}

TEST_F(ObjectPoolTest, DestroysWhatHasNoRoom) {
    pool.SetMaximumInactiveElements(2);
    Element elements[] = {pool.Get(), pool.Get(), pool.Get()};
    for (auto& element : elements) pool.Release(element);
    ExpectCounts(2, 0, 2);
    EXPECT_EQ(destroyed, 1);
    EXPECT_EQ(reset, 3);
}

TEST_F(ObjectPoolTest, ClearLeavesWhatIsInUse) {
    auto used = pool.Get();
    pool.Populate(2);
    EXPECT_EQ(made, 3);
    pool.Populate(1);
    EXPECT_EQ(made, 3);
    pool.Clear();
    EXPECT_EQ(destroyed, 2);
    EXPECT_EQ(pool.Count(), 0);
    pool.Release(used);
    EXPECT_EQ(pool.Inactive(), 1);
    EXPECT_EQ(pool.Get(), used);
}

TEST(ObjectPoolWithoutCreatorTest, MakesPlainElements) {
    ObjectPool<std::shared_ptr<std::string>> pool(nullptr, nullptr, 2);
    EXPECT_EQ(pool.Inactive(), 2);
    EXPECT_EQ(*pool.Get(), "");
    EXPECT_THROW(ObjectPool<Ref<Spark>>(nullptr, nullptr).Get(), NotSupportedError);
}

class ScenePoolTest : public testing::Test {
protected:
    TestApp app;
    World& world = World::Current();
};

TEST_F(ScenePoolTest, SkipsWhatWasDestroyedMeanwhile) {
    ComponentObjectPool<Spark> pool;
    auto first = pool.Get(), second = pool.Get();
    EXPECT_EQ(&first->Owner(), pool.RootObject());
    pool.Release(first);
    pool.Release(second);
    second->DestroyNow();
    EXPECT_EQ(pool.Get().Get(), first.Get());
    EXPECT_EQ(pool.Count(), 1);

    auto third = pool.Get(), fourth = pool.Get();
    third->DestroyNow();
    fourth->DestroyNow();
    pool.Release(fourth);
    EXPECT_EQ(pool.Count(), 2);
    EXPECT_EQ(pool.Inactive(), 0);
    pool.Release(third);
    EXPECT_EQ(pool.Count(), 1);
    pool.Release(first);
    EXPECT_EQ(pool.Inactive(), 1);
}

TEST_F(ScenePoolTest, CopiesATemplate) {
    auto original = world.CreateInactive("Lamp");
    original->Add<Spark>();
    original->SetPosition({1, 2, 3});
    original->SetLocalScale({2, 2, 2});
    auto parent = world.Create("Parent");
    parent->SetPosition({5, 0, 0});
    std::string order;
    auto note = [&](std::string text) {
        return [&order, text](const Ref<Spark>& spark) { order += spark ? text : "-"; };
    };
    TemplateObjectPool<Spark> pool(original, parent, true, {note("c"), note("d"), note("t"), note("r")});

    auto spark = pool.Get();
    ASSERT_TRUE(spark);
    EXPECT_EQ(spark->Owner().Name(), "Lamp(Clone)");
    EXPECT_EQ(spark->Owner().Parent(), parent);
    EXPECT_EQ(spark->Owner().Position(), Vector3());
    EXPECT_EQ(spark->Owner().LocalScale(), (Vector3{2, 2, 2}));
    EXPECT_FALSE(spark->Owner().IsActiveSelf());
    pool.Release(spark);
    pool.Clear();
    EXPECT_EQ(order, "ctrd");
    app.Advance(20ms);
    EXPECT_FALSE(spark);

    auto lost = pool.Get();
    lost->Owner().DestroyNow();
    pool.Release(lost);
    EXPECT_EQ(order, "ctrdct--");
    EXPECT_EQ(pool.Count(), 0);
}

TEST_F(ScenePoolTest, RefusesAMissingTemplate) {
    Exceptions::Initialize(nullptr);
    auto messageOf = [](auto make) -> std::string {
        try {
            make();
        } catch (const ArgumentError& error) {
            return error.what();
        }
        return "";
    };
    SceneObject* none = nullptr;
    EXPECT_EQ(messageOf([&] { TemplateObjectPool<> pool(none); }),
              "TemplateObjectPool requires template that is not a null reference.");
    EXPECT_EQ(messageOf([] { TemplateObjectPool<> pool(std::string("UI/None")); }),
              "Resource Load Exception. The resource under UI/None can't be found!");
    EXPECT_THAT(messageOf([&] { TemplateObjectPool<Spark> pool(world.Create("Empty")); }),
                testing::HasSubstr("requires component of"));
}

}  // namespace
