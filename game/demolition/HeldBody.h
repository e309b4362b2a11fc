#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/Body.h"

namespace Game {

/// The object's Body. If there is none, adds a kinematic one, so that the object stays where it is.
inline Body& HeldBody(SceneObject& object) {
    if (auto body = object.Find<Body>()) return *body;
    auto body = object.Add<Body>();
    body->SetKinematic(true);
    return *body;
}

}  // namespace Game
