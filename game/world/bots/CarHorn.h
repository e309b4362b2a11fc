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

/// Plays the sound of a car's horn once. CarController copies a template with this component whenever a car
/// honks, and the copy destroys itself afterwards.
class CarHorn : public Component {
public:
    static void Describe(TypeBuilder<CarHorn>& type);

    static constexpr float Near = 15, Far = 150;  ///< metres; full volume up to Near, silent from Far on

    float HornVolume = 1;
    std::shared_ptr<Clip> Horn0, Horn1, Horn2;
    std::string carServerObjectName;  ///< name of the car's object that the sound moves with

    void PlayCarHorn(int hornID, const Vector3& position, const std::string& carServerObjectName);
    void PlayClipAt(const std::shared_ptr<Clip>& clip, const Vector3& position, float volume,
                    float minDistance, float maxDistance, const std::string& carServerObjectName);

private:
    /// Plays the sound at the object `carServerObjectName`. If it doesn't exist yet, waits for it, but only
    /// for a few seconds.
    static Routine Honk(CarHorn& self, std::shared_ptr<Clip> clip, Vector3 position, float volume,
                        float minDistance, float maxDistance);
};

}  // namespace Game
