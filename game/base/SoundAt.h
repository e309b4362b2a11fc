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

/// A new object of the name that sounds once, from its place, and then goes; none without a clip. Metres.
SceneObject* MakeSoundAt(const std::string& name, const std::shared_ptr<Clip>& clip, const Vector3& position,
                         float volume, float nearDistance, float farDistance);

}  // namespace Game
