#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "sdk/util/ExtensionMethods.h"
#include "sdk/util/ManagedQueue.h"
#include "tests/support/TestApp.h"

using namespace Veltrane;
using testing::ElementsAre;

namespace {

using Texts = std::vector<std::string>;

struct Dependencies {
    Texts operator()(const std::string& item) const {
        return needs.contains(item) ? needs.at(item) : Texts();
    }
    std::map<std::string, Texts> needs;
};

TEST(TopologicalSortTest, PutsItemsAfterWhatTheyNeed) {
    EXPECT_THAT(
        TopologicalSort<std::string>({"A", "B", "C"}, Dependencies{{{"A", {"C"}}, {"C", {"B"}}}}, true),
        ElementsAre("B", "C", "A"));
    EXPECT_THAT(TopologicalSort<std::string>({"A", "B"}, Dependencies{{{"B", {"foreign", "A"}}}}, true),
                ElementsAre("A", "foreign", "B"));
    EXPECT_THAT(TopologicalSort<std::string>({"B", "A"}, nullptr, true), ElementsAre("B", "A"));
}

TEST(TopologicalSortTest, CutsCyclesOrTellsThem) {
    Dependencies cycle{{{"A", {"B"}}, {"B", {"A"}}}};
    EXPECT_THAT(TopologicalSort<std::string>({"A", "B"}, cycle, false), ElementsAre("B", "A"));
    try {
        TopologicalSort<std::string>({"A", "B"}, cycle, true);
        ADD_FAILURE();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "Cyclic dependency found on item 'A'");
    }
}

TEST(ExtensionMethodsTest, PicksAndShufflesByTheDraws) {
    std::vector<int> list = {1, 2, 3, 4};
    EXPECT_EQ(PickRandom(list, [](int end) { return end - 2; }), 3);
    EXPECT_EQ(PickRandom(std::vector<int>()), 0);
    Shuffle(list, [](int) { return 0; });
    EXPECT_THAT(list, ElementsAre(2, 3, 4, 1));

    Random random;
    random.Script({0.5});
    EXPECT_EQ(PickRandom(list), 4);
}

TEST(ExtensionMethodsTest, LeavesListsAloneThatLackTheElement) {
    std::vector<int> list = {1, 2, 3};
    Swap(list, 0, 3);
    Swap(list, -1, 0);
    EXPECT_THAT(list, ElementsAre(1, 2, 3));
    Swap(list, 0, 2);
    EXPECT_THAT(list, ElementsAre(3, 2, 1));
    EXPECT_EQ(Last(list), 1);
    EXPECT_EQ(Last(std::vector<int>()), 0);
    EXPECT_THAT(DistinctBy(Texts{"ape", "bee", "ant", "bat"}, [](auto& word) { return word[0]; }),
                ElementsAre("ape", "bee"));
}

struct Lamp : Component {};

TEST(ExtensionMethodsTest, FindsTheNearestComponentsBelow) {
    TestApp app;
    auto& world = World::Current();
    auto root = world.Create("Root");
    auto plain = world.Create("Plain", root);
    auto deep = world.Create("Deep", plain)->Add<Lamp>();
    auto near = world.Create("Near", root)->Add<Lamp>();
    world.Create("Hidden", &near->Owner())->Add<Lamp>();
    EXPECT_THAT(GetFirstComponents<Lamp>(*root->Add<Lamp>()), ElementsAre(deep, near));
}

TEST(ManagedQueueTest, LetsThingsLeaveFromItsMiddle) {
    ManagedQueue<int> queue;
    for (int i : {1, 2, 1, 3}) queue.Enqueue(i);
    EXPECT_TRUE(queue.Remove(1));
    EXPECT_FALSE(queue.Remove(7));
    EXPECT_THAT(queue.List(), ElementsAre(2, 1, 3));
    queue.RemoveAllMatching([](int i) { return i % 2 == 1; });
    EXPECT_THAT(queue.List(), ElementsAre(2));
    EXPECT_EQ(queue.Dequeue(), 2);
    EXPECT_THROW(queue.Dequeue(), NotSupportedError);
    EXPECT_THROW(queue.Peek(), NotSupportedError);
}

}  // namespace
