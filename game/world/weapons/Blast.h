#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// What the explosion of an ExplosiveObject does around it. People are thrown over and hurt, vehicles damaged
/// and pushed, loose things fly away, and other explosive objects explode, too.
class Blast : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<Blast>& type);

    float radius = 6;  ///< metres

    void GoOff();
    void OnHit(const Hit& hit) override;  ///< lets the object explode when a vehicle runs into it

private:
    void Reach(SceneObject& object);
};

}  // namespace Game
