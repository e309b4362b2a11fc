#pragma once

#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Plays a sound by its key in the audio service. It comes from the object `at`, or from no particular
/// place if that is null. `volume` is a share of the sound's own volume. Sounds that are requested
/// several times at once are played once. Does nothing without an audio service.
void PlaySound(std::string_view key, SceneObject* at = nullptr, float volume = 1);
void PlayClick();  ///< the sound of a button; at most once in a frame

}  // namespace Game
