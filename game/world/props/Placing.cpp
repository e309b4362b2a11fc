#include "game/world/props/Placing.h"

#include "platform/core/TypeSource.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"

namespace Game {

void SnapToGround::Describe(TypeBuilder<SnapToGround>& type) {
    type.Field<&SnapToGround::hitPointOffset>().Field<&SnapToGround::above>();
}

void SnapToGround::OnFrame() {
    constexpr float Reach = 10;
    Ray down{Owner().Position() + Vector3{0, above, 0}, {0, -1, 0}, Reach};
    auto hit = Physics::Current().Cast(down, LayerMask(1) << Layers::Default);
    if (!hit || hit->collider->AttachedTo()) return;
    Owner().SetLocalPosition(localStartPosition);
    auto place = Owner().Position();
    place.y = hit->point.y;
    Owner().SetPosition(place + hitPointOffset);
}

void TurnToCamera(SceneObject& board) {
    if (auto camera = Scenery::Current().CurrentCamera()) board.SetRotation(camera->Owner().Rotation());
}

void RegisterPlacing(TypeRegistry& types) { AddComponent<SnapToGround>(types, "Game.SnapToGround"); }

}  // namespace Game
