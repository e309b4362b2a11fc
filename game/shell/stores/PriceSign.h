#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"
#include "sdk/ui/MainKey.h"

namespace Game {

/// On the picture that shows what a button costs. While it is active, no key presses the button by accident.
class PriceSign : public Component, public Veltrane::UI::INeedsIntent {};

}  // namespace Game
