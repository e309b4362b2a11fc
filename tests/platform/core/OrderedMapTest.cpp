/*
 * Checks a map that keeps its keys in the order in which they were added. The main test makes
 * random calls on it and on a plain vector and demands the same answers and the same order; the
 * others cover duplicates, equality, reserved room and moving. Entries copies a map into a vector
 * in its own order, so that order counts in comparisons.
 */
#include <gmock/gmock.h>
#include <memory>
#include <random>

#include "platform/core/OrderedMap.h"

namespace platform {
namespace {

using testing::ElementsAre;
using testing::Pair;

template <class Map>
auto Entries(const Map& map) {
    std::vector<std::pair<typename Map::key_type, typename Map::mapped_type>> entries;
    for (auto [key, mapped] : map) entries.emplace_back(key, mapped);
    return entries;
}

/// Any sequence of calls leaves it like the plainest map that keeps an order: a vector searched from the
/// front.
TEST(OrderedMapTest, BehavesLikeASearchedVector) {
    // The fixed seed repeats the same calls in each run, so a failure can be reproduced.
    std::mt19937 random(5);
    // Calls add a missing key half of the time and remove a present one a quarter of the time, so
    // about two thirds of the keys are present: some 3, 8 or 200 entries.
    for (int keys : {4, 12, 300}) {
        OrderedMap<std::string, int> map;
        std::vector<std::pair<std::string, int>> plain;
        for (int step = 0; step < 5000; ++step) {
            auto key = "key " + std::to_string(random() % static_cast<unsigned>(keys));
            auto found =
                std::find_if(plain.begin(), plain.end(), [&](auto& entry) { return entry.first == key; });
            auto exists = found != plain.end();
            switch (random() % 4) {
                case 0:
                    // TryAdd gives null for a key that exists and must leave its value alone, so
                    // the vector isn't changed then either.
                    ASSERT_EQ(map.TryAdd(key, step) != nullptr, !exists);
                    if (!exists) plain.emplace_back(key, step);
                    break;
                case 1:
                    // Overwriting keeps the entry's place; only a new key goes to the end.
                    map[key] = step;
                    if (exists) found->second = step;
                    if (!exists) plain.emplace_back(key, step);
                    break;
                case 2:
                    ASSERT_EQ(map.Remove(key), exists);
                    // Erasing closes the gap and keeps the order of the rest, and the map has to
                    // do the same.
                    if (exists) plain.erase(found);
                    break;
                default:
                    ASSERT_EQ(map.Contains(key), exists);
                    ASSERT_EQ(exists ? *map.Find(key) : 0, exists ? found->second : 0);
            }
            ASSERT_EQ(map.size(), plain.size());
            // Comparing all entries is slow, so it is done at every fiftieth step; a wrong order
            // remains visible until then unless its keys are removed.
            if (step % 50 == 0) {
                ASSERT_EQ(Entries(map), plain);
            }
        }
    }
}

TEST(OrderedMapTest, RefusesAKeyTwiceAndEqualsWhateverTheOrder) {
    OrderedMap<int, std::string> map{{2, "b"}, {1, "a"}};
    // The refused call must change neither the value nor the order, as the next line shows.
    EXPECT_THROW(map.Add(2, "c"), ArgumentError);
    EXPECT_THAT(Entries(map), ElementsAre(Pair(2, "b"), Pair(1, "a")));
    EXPECT_EQ(map, (OrderedMap<int, std::string>{{1, "a"}, {2, "b"}}));
    EXPECT_NE(map, (OrderedMap<int, std::string>{{1, "a"}, {2, "x"}}));
}

TEST(OrderedMapTest, TakesManyNewKeysAtOnce) {
    // Reserved room is no limit: 0, 5 and 20 are too little for the 40 keys, and 100 is more than
    // enough.
    for (int reserved : {0, 5, 20, 100}) {
        OrderedMap<int, int> map;
        map.Reserve(static_cast<size_t>(reserved));
        for (int i = 0; i < 40; ++i) map.AddNew(i, i * i);
        for (int i = 0; i < 40; ++i) ASSERT_EQ(*map.Find(i), i * i) << reserved;
        EXPECT_FALSE(map.Contains(40));
    }
}

TEST(OrderedMapTest, IsEmptyAfterItWasMovedAway) {
    OrderedMap<int, std::unique_ptr<int>> map;
    for (int i = 0; i < 20; ++i) map.Add(i, std::make_unique<int>(i));
    auto other = std::move(map);
    EXPECT_EQ(**other.Find(19), 19);
    EXPECT_TRUE(map.empty());
    // The emptied map can be used again. The move below then replaces this entry, so the size is
    // 20 and not 21.
    map.Add(7, nullptr);
    EXPECT_EQ(map.size(), 1u);
    map = std::move(other);
    EXPECT_EQ(map.size(), 20u);
}

}  // namespace
}  // namespace platform
