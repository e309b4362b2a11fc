/*
 * Checks that DeviceCopies keeps a copy only while its shared_ptr key is held elsewhere, and that
 * a reused address doesn't bring back an old copy.
 */
#include <gtest/gtest.h>

#include "platform/desktop/DeviceCopies.h"

namespace platform {
namespace {

TEST(DeviceCopiesTest, LastAsLongAsSomebodyHoldsTheData) {
    DeviceCopies<int, std::shared_ptr<int>> copies;
    auto kept = std::make_shared<int>(), dropped = std::make_shared<int>();
    copies.Of(kept) = std::make_shared<int>(1);
    auto onDevice = std::make_shared<int>(2);
    copies.Of(dropped) = onDevice;
    EXPECT_EQ(*copies.Of(kept), 1);

    dropped.reset();
    for (int frame = 0; frame < 100; ++frame) copies.DeleteExpired();
    // Only the local pointer is left, so the table has released its copy.
    EXPECT_EQ(onDevice.use_count(), 1);
    EXPECT_EQ(*copies.Of(kept), 1);
}

TEST(DeviceCopiesTest, TellNewDataFromOldAtTheSameAddress) {
    DeviceCopies<int, int> copies;
    int place = 0;
    // The empty deleter allows several independent owners of one stack variable.
    auto at = [&] { return std::shared_ptr<int>(&place, [](int*) {}); };
    auto data = at();
    copies.Of(data) = 7;
    data.reset();
    EXPECT_EQ(copies.Of(at()), 0);
}

}  // namespace
}  // namespace platform
