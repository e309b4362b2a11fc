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

/// Lets something appear again and again, with particles.
class SpawnEffect : public Component {
public:
    static void Describe(TypeBuilder<SpawnEffect>& type);

    float spawnEffectTime = 2, pause = 1;  ///< seconds
    Curve fadeIn;                          ///< how much of it shows, 0 to 1, over the share of that time

    WeakRef<Particles> ps;
    float timer = 0;
    WeakRef<MeshView> _renderer;
    std::string shaderProperty;  ///< of the renderer's materials

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
};

}  // namespace Game
