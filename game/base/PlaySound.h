#pragma once

#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Nothing is heard without an audio service. With an object it sounds there; else once in a frame, however
/// many ask for it. The volume is a share of the sound's own.
void PlaySound(std::string_view key, SceneObject* at = nullptr, float volume = 1);
void PlayClick();  ///< of a button; once for each press, too

}  // namespace Game
