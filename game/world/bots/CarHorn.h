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

/// Honks once, at a car, and goes.
class CarHorn : public Component {
public:
    static void Describe(TypeBuilder<CarHorn>& type);

    static constexpr float Near = 15, Far = 150;  ///< metres: heard over engines and music

    float HornVolume = 1;
    std::shared_ptr<Clip> Horn0, Horn1, Horn2;
    std::string carServerObjectName;

    void PlayCarHorn(int hornID, const Vector3& position, const std::string& carServerObjectName);
    void PlayClipAt(const std::shared_ptr<Clip>& clip, const Vector3& position, float volume,
                    float minDistance, float maxDistance, const std::string& carServerObjectName);

private:
    /// As soon as there is the car that is to honk.
    static Routine Honk(CarHorn& self, std::shared_ptr<Clip> clip, Vector3 position, float volume,
                        float minDistance, float maxDistance);
};

}  // namespace Game
