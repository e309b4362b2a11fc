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

/// The engine sound of a machine while somebody sits in it. The harder the engine works, the higher and
/// louder it gets.
class EngineSound : public Component {
public:
    static void Describe(TypeBuilder<EngineSound>& type);

    std::shared_ptr<Clip> clip;
    float idle = 0.7f;  ///< pitch of the idling engine

    void OnStart() override;
    void OnFrame() override;

private:
    WeakRef<VehicleDriver> driver;
    WeakRef<VehicleController> engine;
    WeakRef<SoundSource> sound;
    float work = 0;  ///< how hard the engine works, 0 to 1; follows the pedals smoothly
};

}  // namespace Game
