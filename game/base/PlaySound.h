#pragma once

#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Nothing is heard without an audio service. With an object it sounds there.
void PlaySound(std::string_view key, SceneObject* at = nullptr);
void PlayClick();  ///< of a button

}  // namespace Game
