#include "game/world/bots/AISensor.h"

#include "game/base/Later.h"
#include "game/base/Static.h"
#include "game/world/bots/CarAI.h"
#include "game/world/vehicles/CarController.h"

namespace Game {

static Static<int32_t> number{0};

void AISensor::Describe(TypeBuilder<AISensor>& type) {
    type.Field<&AISensor::carAI>().Field<&AISensor::canHorn>();
}

/// Gives the sensor's object a unique name, because CarHorn searches for it by name.
void AISensor::OnCreate() {
    carController = Owner().FindUpward<CarController>();
    auto& name = Owner().Name();
    number = number + 1;
    Owner().SetName(name.substr(0, name.find(' ')) + ' ' + std::to_string(number));
}

bool AISensor::IsInTheWay(const Collider& other) const {
    if (!carAI || carAI->ignoreObstacles || other.isZone) return false;
    if (!carController || !carController->isControlledByCarAi) return false;
    if (other.Owner().IsBelow(carController->Owner())) return false;
    auto layer = other.Owner().Layer();
    return layer == Layers::ByName("Vehicles") || layer == Layers::Default;
}

void AISensor::OnInside(Collider& other) {
    constexpr float Rest = 10;  // seconds until the car may honk again
    if (!IsInTheWay(other)) return;
    carAI->Brake(1);
    if (!canHorn) return;
    canHorn = false;
    AfterSeconds(*this, Rest, [](AISensor& self) { self.canHorn = true; });
    Horn(carController->CarHornID, Owner().Position(), Owner().Rotation(), Owner().Name());
}

void AISensor::OnLeave(Collider& other) {
    if (IsInTheWay(other)) carAI->Brake(0);
}

void AISensor::Horn(int hornID, const Vector3& position, const Quaternion& rotation,
                    const std::string& carServerObjectName) {
    if (carController) carController->CmdHorn(hornID, position, rotation, carServerObjectName);
}

void RegisterAISensor(TypeRegistry& types) { AddComponent<AISensor>(types, "Game.AISensor"); }

}  // namespace Game
