#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/Body.h"

namespace Game {

/// The object's body, or a new one that holds it where it is.
inline Body& HeldBody(SceneObject& object) {
    if (auto body = object.Find<Body>()) return *body;
    auto body = object.Add<Body>();
    body->SetKinematic(true);
    return *body;
}

}  // namespace Game
