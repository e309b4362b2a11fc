#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class VehicleHealth;

/// A fleeing car that the player has to ram until it breaks. Only the number of blows matters, not their
/// force: both cars drive in the same direction, so the blows are too weak for the usual damage. Each blow
/// shows a remark, makes the car smoke more and slows it down.
class RamTarget : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<RamTarget>& type);

    /// Translation keys of the remarks: the first blow shows the first one, and so on. The blow after the
    /// last remark breaks the car.
    std::vector<std::string> said;
    Ref<SceneObject> effect;  ///< template, copied to the point of the blow

    void OnHit(const Hit& hit) override;

private:
    void ShowWreck(const VehicleHealth& car);

    size_t blows = 0;
    double nextBlow = 0;  ///< game time before which no further blow counts
};

}  // namespace Game
