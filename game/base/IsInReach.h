#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// Whether a finger would find the control: it is shown, and nothing lies over its middle. Keys of a keyboard
/// that work controls ask it. None is never in reach.
bool IsInReach(const Component* control);

}  // namespace Game
