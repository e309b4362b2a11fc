#pragma once

#include <gmock/gmock.h>

#include "tests/game/town/Town.h"

namespace Game {

class TownTest : protected Town, public testing::Test {};

}  // namespace Game
