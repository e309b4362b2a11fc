#include "game/world/people/BasicRigidBodyPush.h"

#include "game/base/LayerMasks.h"
#include "platform/core/TypeSource.h"
#include "platform/navigation/Navigator.h"
#include "platform/physics/Body.h"
#include "platform/scene/World.h"

namespace Game {

void BasicRigidBodyPush::Describe(TypeBuilder<BasicRigidBodyPush>& type) {
    type.Field<&BasicRigidBodyPush::pushLayers>()
        .Field<&BasicRigidBodyPush::canPush>()
        .Field<&BasicRigidBodyPush::strength>();
}

void BasicRigidBodyPush::OnBump(const Bump& bump) {
    // If the walker moves down more steeply than this, he lands on the thing and doesn't push it.
    constexpr float Downwards = -0.3f;
    auto body = canPush ? bump.other.AttachedTo() : nullptr;
    if (!body || body->IsKinematic() || bump.direction.y < Downwards) return;
    if (!IsOn(pushLayers, bump.other.Owner())) return;
    // A walker bumps into things once per frame: longer frames need stronger pushes.
    auto frames = World().Time().Delta() * 60;
    body->Push(Vector3{bump.direction.x, 0, bump.direction.z} * strength * frames, PushKind::Impulse);
    // A push hardly moves people, because their Navigators set their speed in each step. So change the
    // Navigator's velocity: then they walk out of the way.
    constexpr float Speed = 3;  // m/s
    if (auto person = bump.other.Owner().Find<Navigator>())
        person->SetVelocity(Normalized(Vector3{-bump.normal.x, 0, -bump.normal.z}) * Speed);
}

void RegisterBasicRigidBodyPush(TypeRegistry& types) {
    AddComponent<BasicRigidBodyPush>(types, "Game.BasicRigidBodyPush");
}

}  // namespace Game
