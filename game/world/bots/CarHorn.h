#pragma once

#include <memory>
#include <string>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Clip;
}

namespace Game {

/// A single signal of a car's horn. CarController creates a copy of the template for each signal, and the
/// copy destroys itself.
class CarHorn : public Component {
public:
    static void Describe(TypeBuilder<CarHorn>& type);

    static constexpr float Near = 15, Far = 150;  ///< metres: full volume up to Near, silent from Far

    float HornVolume = 1;
    std::shared_ptr<Clip> Horn0, Horn1, Horn2;
    std::string carServerObjectName;  ///< name of the object in the car that the sound moves with

    void PlayCarHorn(int hornID, const Vector3& position, const std::string& carServerObjectName);
    void PlayClipAt(const std::shared_ptr<Clip>& clip, const Vector3& position, float volume,
                    float minDistance, float maxDistance, const std::string& carServerObjectName);

private:
    /// Waits a few seconds until the object `carServerObjectName` exists, then plays the sound there.
    static Routine Honk(CarHorn& self, std::shared_ptr<Clip> clip, Vector3 position, float volume,
                        float minDistance, float maxDistance);
};

}  // namespace Game
