#pragma once

#include <memory>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Clip;
class SoundSource;
}  // namespace platform

namespace Game {

class CarController;

/// The engine sound of a car. It finds the gear and the revs that suit the speed, and plays looping clips to
/// match. The CarController has the clips and their settings.
class CarEngine {
public:
    /// Call in each frame in which the car has a driver; currentSpeed is in km/h.
    void Run(float currentSpeed, float m_RevRangeBoundary);

    void StartSound(const CarController& car, SceneObject& place);
    void StopSound(CarController& car);
    void EnableSounds(bool value);
    bool IsHeard() const;
    void UpdateSound(const CarController& car, float loudness = 1);

    static constexpr int NoOfGears = 5;
    int m_GearNum = 0;
    float m_GearFactor = 0;  ///< where the speed is in the gear's range, 0 to 1
    float Revs = 0;          ///< 0 to 1

private:
    static SoundSource* SetUpEngineAudioSource(SceneObject& place, const std::shared_ptr<Clip>& clip);

    WeakRef<SoundSource> LowAccel, LowDecel, HighAccel, HighDecel;
    bool StartedSound = false;
};

}  // namespace Game
