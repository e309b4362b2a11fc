#pragma once

#include <gmock/gmock.h>

#include "tests/game/town/Town.h"

namespace Game {

class TownTest : protected Town, public testing::Test {
protected:
    ~TownTest() override {
        EXPECT_THAT(log.Texts(LogLevel::Info), testing::IsEmpty())
            << "a release logs only warnings and errors";
    }
};

}  // namespace Game
