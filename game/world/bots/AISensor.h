#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"

namespace Game {

class CarAI;
class CarController;

/// A zone in front of a car. While something is in it, the bot that drives the car (CarAI) brakes and honks.
class AISensor : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<AISensor>& type);

    Ref<CarAI> carAI;
    bool canHorn = true;  ///< false for some seconds after the car has honked
    WeakRef<CarController> carController;

    void Horn(int hornID, const Vector3& position, const Quaternion& rotation,
              const std::string& carServerObjectName);

    void OnCreate() override;
    void OnInside(Collider& other) override;
    void OnLeave(Collider& other) override;

private:
    bool IsInTheWay(const Collider& other) const;
};

}  // namespace Game
