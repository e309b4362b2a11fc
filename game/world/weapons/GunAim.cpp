#include "game/world/weapons/GunAim.h"

#include "game/world/controls/DesktopInput.h"
#include "platform/core/TypeSource.h"
#include "platform/device/Screen.h"
#include "platform/render/Camera.h"
#include "platform/scene/SceneObject.h"

namespace Game {

void GunAim::Describe(TypeBuilder<GunAim>& type) {
    type.Field<&GunAim::borderLeft>()
        .Field<&GunAim::borderRight>()
        .Field<&GunAim::borderTop>()
        .Field<&GunAim::borderBottom>()
        .Method("GetIsOutOfBounds", &GunAim::GetIsOutOfBounds);
}

void GunAim::OnStart() { parentCamera = Owner().FindUpward<Camera>(); }

void GunAim::OnFrame() {
    constexpr float Ahead = 5;  // metres from the camera to the point that the gun is aimed at
    auto at = DesktopInput::Pointer();
    auto screen = Screen::Current().Size();
    isOutOfBounds =
        at.x <= static_cast<float>(borderLeft) || at.x >= screen.x - static_cast<float>(borderRight) ||
        at.y <= static_cast<float>(borderBottom) || at.y >= screen.y - static_cast<float>(borderTop);
    if (isOutOfBounds || !parentCamera) return;
    Owner().SetRotation(Quaternion::LookAlong(parentCamera->ToWorld(at, Ahead) - Owner().Position()));
}

void RegisterGunAim(TypeRegistry& types) { AddComponent<GunAim>(types, "Game.GunAim"); }

}  // namespace Game
