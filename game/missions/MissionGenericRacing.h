#pragma once

#include <optional>

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "game/missions/MissionGenericBase.h"
#include "game/world/bots/TrafficHold.h"

namespace Game {

class CarController;

/// A race against bots; the last one in `rivals` is the fastest. The speed of the player's car depends on his
/// turbo upgrades. Each race that he wins raises the number of upgrades needed for the same speed, so that he
/// has to keep buying them.
class MissionGenericRacing : public MissionGenericBase {
public:
    static void Describe(TypeBuilder<MissionGenericRacing>& type);

    static inline const StoredInt ComplatedRacesCount{"ComplatedRacesCount"};

    AuthoredCalls OnRaceStarting;
    Ref<CarController> playerCar;
    std::vector<Ref<CarController>> rivals;
    Ref<SceneObject> metaOBJ;  ///< the finish line
    float maxSpeedKMH = 150, minSpeedKMH = 100;
    float maxTorque = 800, minTorque = 500;
    float missionFailDelay = 2;  ///< seconds between the defeat and its results
    int32_t startDelay = 0;      ///< seconds by which the rivals start after the player

    bool raceStarded = false, raceFinished = false;

    /// Seconds of game time since the latest race started; 0 while it waits for its start.
    static float SecondsSinceStart();

    void StartRace();
    void MissionCompleted() override;
    void MissionFailed() override;

    void OnEnable() override;
    void OnDisable() override;  ///< lets traffic return, hides the rivals and the finish line
    void OnDestroy() override;

private:
    static Routine SettleRivals(MissionGenericRacing& race);
    static Routine StartRivalsLater(MissionGenericRacing& race);
    static Routine Lose(MissionGenericRacing& race);
    static Routine EndLater(MissionGenericRacing& race);
    void FreezeRivals(bool frozen);
    void ForRivals(void (*clear)(SceneObject& car));
    void StartRivals();
    void StartRival(CarController& car, float strength);
    void TunePlayerCar();
    float Speed(float strength) const { return minSpeedKMH + strength * (maxSpeedKMH - minSpeedKMH); }
    float Torque(float strength) const { return minTorque + strength * (maxTorque - minTorque); }

    static inline Static<std::optional<double>> startedAt;  ///< game time; empty before the start
    TrafficHold traffic;
    ScopedConnection upgrades;
};

/// Marks a rival's car, so that the finish line can tell it from other cars.
class MissionRacingVehicle : public Component {
public:
    static void Describe(TypeBuilder<MissionRacingVehicle>&) {}
};

}  // namespace Game
