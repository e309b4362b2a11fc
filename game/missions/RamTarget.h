#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class VehicleHealth;

/// A fleeing car that the player has to ram until it breaks. A fixed number of blows breaks it, however hard
/// they are, because a blow against a fleeing car is never hard. Each blow shows a remark, makes the car
/// smoke more and slows it down.
class RamTarget : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<RamTarget>& type);

    std::vector<std::string> said;  ///< a remark's key for each blow; one more blow breaks the car
    Ref<SceneObject> effect;        ///< template, copied to the point of the blow

    void OnHit(const Hit& hit) override;

private:
    void ShowWreck(const VehicleHealth& car);

    size_t blows = 0;
    double nextBlow = 0;  ///< game time before which no further blow counts
};

}  // namespace Game
