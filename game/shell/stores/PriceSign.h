#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"
#include "sdk/ui/MainKey.h"

namespace Game {

/// Marks the picture that shows the price on a button. While the mark is active, the keyboard can't press the
/// button by accident.
class PriceSign : public Component, public Veltrane::UI::INeedsIntent {};

}  // namespace Game
