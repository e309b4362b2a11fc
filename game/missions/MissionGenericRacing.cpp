#include "game/missions/MissionGenericRacing.h"

#include <algorithm>

#include "game/base/GameState.h"
#include "game/base/IAdvertisements.h"
#include "game/base/Show.h"
#include "game/missions/Countdown.h"
#include "game/missions/TriggerGame.h"
#include "game/money/UpgradeController.h"
#include "game/world/bots/CarAI.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/vehicles/CarController.h"
#include "platform/physics/Body.h"

namespace Game {

void MissionGenericRacing::Describe(TypeBuilder<MissionGenericRacing>& type) {
    type.Field<&MissionGenericRacing::OnRaceStarting>()
        .Field<&MissionGenericRacing::playerCar>()
        .Field<&MissionGenericRacing::rivals>()
        .Field<&MissionGenericRacing::metaOBJ>()
        .Field<&MissionGenericRacing::maxSpeedKMH>()
        .Field<&MissionGenericRacing::minSpeedKMH>()
        .Field<&MissionGenericRacing::maxTorque>()
        .Field<&MissionGenericRacing::minTorque>()
        .Field<&MissionGenericRacing::missionFailDelay>()
        .Field<&MissionGenericRacing::startDelay>()
        .Method("StartRace", &MissionGenericRacing::StartRace);
}

namespace {

void Tune(CarController& car, float speed, float torque) {
    car.maxSpeedKMH = speed;
    car.motorForce = torque;
    car.brakingForce = 10 * torque;
}

}  // namespace

// Before the start: the rivals' cars are placed and wait

void MissionGenericRacing::OnEnable() {
    startedAt = std::nullopt;
    StartRoutine(SettleRivals(*this));
}

/// Lets the rivals' cars settle on the road, then keeps them from moving until the start.
Routine MissionGenericRacing::SettleRivals(MissionGenericRacing& race) {
    race.FreezeRivals(false);
    co_yield EndOfFrame();
    co_yield Seconds(0.4f);
    if (!race.raceStarded) race.FreezeRivals(true);
}

void MissionGenericRacing::FreezeRivals(bool frozen) {
    for (auto& rival : rivals) {
        auto body = rival ? rival->Find<Body>() : nullptr;
        if (body) body->SetKinematic(frozen);
    }
}

// The start of the race, and the speeds of the cars

void MissionGenericRacing::StartRace() {
    if (std::exchange(raceStarded, true)) return;
    startedAt = World().Time().Time();
    traffic.Take();
    TunePlayerCar();
    upgrades = UpgradeController::OnUpgradeIncreased.Add(this, [this](const std::string& name) {
        if (name == "turbo") TunePlayerCar();
    });
    AdBreaks::ResetInterval();
    if (startDelay > 0) {
        StartRoutine(StartRivalsLater(*this));
    } else {
        StartRivals();
    }
}

float MissionGenericRacing::SecondsSinceStart() {
    auto& start = *startedAt;
    return start ? static_cast<float>(Clock::Current().Time() - *start) : 0;
}

Routine MissionGenericRacing::StartRivalsLater(MissionGenericRacing& race) {
    auto counting = race.StartRoutine(CountDown(race.startDelay));
    co_yield counting;
    race.StartRivals();
}

void MissionGenericRacing::StartRivals() {
    FreezeRivals(false);
    auto last = rivals.size() - 1;
    for (size_t i = 0; i < rivals.size(); ++i) {
        auto strength = last ? static_cast<float>(i) / static_cast<float>(last) : 1;
        if (rivals[i]) StartRival(*rivals[i], strength);
    }
    OnRaceStarting.Run();
}

void MissionGenericRacing::StartRival(CarController& car, float strength) {
    Tune(car, Speed(strength), Torque(strength));
    auto driver = car.Find<CarAI>();
    if (!driver) return;
    driver->desiredSpeed = Speed(strength);
    driver->AllowDriving();
}

void MissionGenericRacing::TunePlayerCar() {
    constexpr float TurboForEachWin = 6, ExtraSpeed = 10, ExtraTorque = 100;
    auto upgrades = UpgradeController::Instance->Get();
    if (!playerCar || !upgrades) return;
    auto wanted = TurboForEachWin * static_cast<float>(ComplatedRacesCount);
    auto strength = std::clamp((upgrades->GetUpgradeValue("turbo") - wanted) / TurboForEachWin, 0.0f, 1.0f);
    auto extra = strength >= 1 ? 1.0f : 0.0f;
    Tune(*playerCar, Speed(strength) + extra * ExtraSpeed, Torque(strength) + extra * ExtraTorque);
}

// The end: victory, defeat and the removal of the cars

void MissionGenericRacing::MissionCompleted() {
    if (std::exchange(raceFinished, true)) return;
    ComplatedRacesCount = ComplatedRacesCount + 1;
    MissionGenericBase::MissionCompleted();
    traffic.Release();
    StartRoutine(EndLater(*this));
}

void MissionGenericRacing::MissionFailed() {
    if (std::exchange(raceFinished, true)) return;
    traffic.Release();
    StartRoutine(Lose(*this));
}

Routine MissionGenericRacing::Lose(MissionGenericRacing& race) {
    co_yield Seconds(race.missionFailDelay);
    race.StartRoutine(EndLater(race));
    // If the player has died in the meantime, the results are already shown: don't end the mission twice.
    if (!GameState::AreResultsShown) race.MissionGenericBase::MissionFailed();
}

Routine MissionGenericRacing::EndLater(MissionGenericRacing& race) {
    co_yield Seconds(15);
    race.Owner().SetActive(false);
}

/// Calls `clear` for the rivals' cars, except for one in which the player sits.
void MissionGenericRacing::ForRivals(void (*clear)(SceneObject& car)) {
    for (auto& rival : rivals) {
        if (rival && !TriggerGame::IsPlayerInVehicle(rival->Owner())) clear(rival->Owner());
    }
}

void MissionGenericRacing::OnDisable() {
    traffic.Release();
    upgrades = {};
    ForRivals([](SceneObject& car) { car.SetActive(false); });
    SetActive(metaOBJ, false);
}

/// Removes the cars. Those that were driven are no longer below the mission's object, so they aren't
/// destroyed with it. A car that the player may still use is left to TrafficController, which removes it
/// later.
void MissionGenericRacing::OnDestroy() {
    ForRivals([](SceneObject& car) { car.Destroy(); });
    auto streets = TrafficController::Instance->Get();
    auto leave = [&](const Ref<CarController>& car) {
        if (streets && car && car->vehicleSync) streets->NoteTaken(*car->vehicleSync);
    };
    leave(playerCar);
    std::ranges::for_each(rivals, leave);
}

void RegisterMissionGenericRacing(TypeRegistry& types) {
    AddComponent<MissionGenericRacing, MissionGenericBase>(types, "Game.MissionGenericRacing");
    AddComponent<MissionRacingVehicle>(types, "Game.MissionRacingVehicle");
}

}  // namespace Game
