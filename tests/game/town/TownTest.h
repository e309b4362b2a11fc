#pragma once

#include <gmock/gmock.h>

#include "sdk/ui/IUIService.h"
#include "tests/game/town/Town.h"

namespace Game {

class TownTest : protected Town, public testing::Test {};

}  // namespace Game
