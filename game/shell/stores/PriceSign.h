#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"
#include "sdk/ui/MainKey.h"

namespace Game {

/// Belongs on the picture that shows the price on a button. While the picture is active, the keyboard presses
/// the button only if the player has chosen it with the arrow keys, so that he doesn't pay by accident.
class PriceSign : public Component, public Veltrane::UI::INeedsIntent {};

}  // namespace Game
