#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/Layers.h"

namespace Game {

/// A checkpoint: when the player has passed this zone, the next start of the scene places him here.
class TriggerSave : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerSave>& type);

    LayerMask layerMask = 0;

    void OnEnter(Collider& body) override { Save(body); }
    void OnLeave(Collider& body) override { Save(body); }

private:
    void Save(const Collider& body);
};

}  // namespace Game
