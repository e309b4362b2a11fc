#pragma once

#include <memory>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Clip;
class SoundSource;
}  // namespace platform

namespace Game {

class VehicleController;
class VehicleDriver;

/// What a machine's engine sounds like while somebody sits in it: higher and louder the harder it works.
class EngineSound : public Component {
public:
    static void Describe(TypeBuilder<EngineSound>& type);

    std::shared_ptr<Clip> clip;
    float idle = 0.7f;  ///< its pitch

    void OnStart() override;
    void OnFrame() override;

private:
    WeakRef<VehicleDriver> driver;
    WeakRef<VehicleController> engine;
    WeakRef<SoundSource> sound;
    float work = 0;  ///< 0 to 1, as far as the engine has followed the pedal
};

}  // namespace Game
