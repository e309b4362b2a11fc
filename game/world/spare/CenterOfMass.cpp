#include "game/world/spare/CenterOfMass.h"

#include "platform/physics/Body.h"

namespace Game {

void CenterOfMass::Describe(TypeBuilder<CenterOfMass>& type) {
    type.Field<&CenterOfMass::center>().Field<&CenterOfMass::centerOfMass>();
}

void CenterOfMass::OnCreate() {
    if (auto body = Find<Body>()) body->SetMassCenter(centerOfMass ? centerOfMass->LocalPosition() : center);
}

void RegisterCenterOfMass(TypeRegistry& types) { AddComponent<CenterOfMass>(types, "Game.CenterOfMass"); }

}  // namespace Game
