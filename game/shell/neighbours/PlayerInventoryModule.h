#pragma once

#include "game/world/companions/PlayerInventoryModule.h"  // it has moved there
