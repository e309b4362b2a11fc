#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/Layers.h"

namespace Game {

/// A zone that the player must not enter, for example deep water. The mission fails when he does.
class TriggerReset : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerReset>& type);

    LayerMask layerMask = 0;
    float delay = 1;          ///< seconds until the results are shown
    std::string explanation;  ///< translation key of the reason; if empty, the mission's own text

    bool called = false;

    void OnEnter(Collider& body) override;
    /// Makes the zone work again: disabling it has stopped Fail(), which would have reset `called`.
    void OnDisable() override { called = false; }

private:
    static Routine Fail(TriggerReset& self);
};

}  // namespace Game
