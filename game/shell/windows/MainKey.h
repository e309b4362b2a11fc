#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// On the one large button of a window: Enter and Space press it as soon as the window is there, see
/// KeyChoice.
class MainKey : public Component {};

}  // namespace Game
