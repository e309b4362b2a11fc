#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/Layers.h"

namespace Game {

/// A zone that the player must not enter, such as deep water: the mission has failed then.
class TriggerReset : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerReset>& type);

    LayerMask layerMask = 0;
    float delay = 1;          ///< seconds until he is told
    std::string explanation;  ///< why it has failed: a text's key; empty: the mission's own

    bool called = false;

    void OnEnter(Collider& body) override;
    void OnDisable() override { called = false; }  ///< the wait has ended with it

private:
    static Routine Fail(TriggerReset& self);
};

}  // namespace Game
