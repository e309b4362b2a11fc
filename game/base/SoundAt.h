#pragma once

#include <memory>
#include <string>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"

namespace platform {
class Clip;
class SceneObject;
}  // namespace platform

namespace Game {

/// Plays a clip once at a position. For this, it creates an object that is destroyed afterwards. Returns
/// null if the clip is null. The distances are in metres, see SoundSource.
SceneObject* MakeSoundAt(const std::string& name, const std::shared_ptr<Clip>& clip, const Vector3& position,
                         float volume, float nearDistance, float farDistance);

}  // namespace Game
