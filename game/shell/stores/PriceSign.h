#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// On the picture that tells what a button costs. While it is shown, no key presses the button by chance.
class PriceSign : public Component {};

}  // namespace Game
