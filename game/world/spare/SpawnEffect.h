#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/animation/Curve.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class MeshView;
class Particles;
}  // namespace platform

namespace Game {

/// Fades an object in with particles, again and again.
class SpawnEffect : public Component {
public:
    static void Describe(TypeBuilder<SpawnEffect>& type);

    float spawnEffectTime = 2, pause = 1;  ///< seconds
    Curve fadeIn;                          ///< visible share, 0 to 1, by the elapsed share of spawnEffectTime

    WeakRef<Particles> ps;
    float timer = 0;
    WeakRef<MeshView> _renderer;
    std::string shaderProperty;  ///< name of the material value that is set to the visible share

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
};

}  // namespace Game
