#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class VehicleHealth;

/// A car that the player is to stop with his own. It flees, so two cars that meet are never much faster than
/// each other: what counts is a blow, not how hard it was. Each is told, smokes more, and slows it down.
class RamTarget : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<RamTarget>& type);

    std::vector<std::string> said;  ///< after each blow; one more breaks it
    Ref<SceneObject> effect;        ///< bursts from where it was hit

    void OnHit(const Hit& hit) override;

private:
    void ShowWreck(const VehicleHealth& car);

    size_t blows = 0;
    double nextBlow = 0;  ///< time from which another one counts
};

}  // namespace Game
