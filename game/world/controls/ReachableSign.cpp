#include "game/world/controls/ReachableSign.h"

#include <algorithm>

#include "game/world/controls/CameraManager.h"
#include "platform/core/TypeSource.h"
#include "platform/device/Screen.h"
#include "platform/render/Camera.h"
#include "platform/scene/SceneObject.h"

namespace Game {

void ReachableSign::Describe(TypeBuilder<ReachableSign>& type) { type.Field<&ReachableSign::staysAbove>(); }

void ReachableSign::OnLateFrame() {
    // Shares of the screen's height that the controls take, with half of the sign
    constexpr float Aside = 0.32f, Above = 0.18f, Below = 0.42f;
    constexpr float MetresAtMost = 0.18f;  // for each metre that it is away
    auto cameras = CameraManager::Ins->Get();
    auto camera = cameras ? cameras->GetActiveCamera() : nullptr;
    auto parent = Owner().Parent();
    if (!camera || !parent) return;
    auto at = camera->ToScreen(parent->Position());
    if (at.z <= camera->nearest) return Owner().SetLocalPosition({});  // behind him, not where it was seen
    auto& free = Screen::Current().SafeArea();
    auto height = Screen::Current().Size().y;
    Vector2 place{std::clamp(at.x, free.x + Aside * height, free.Right() - Aside * height),
                  std::clamp(at.y, free.y + Below * height, free.Top() - Above * height)};
    Owner().SetPosition(staysAbove ? parent->Position() : camera->ToWorld(place, at.z));
    Owner().SetRotation(camera->Owner().Rotation());
    auto size = std::min(1.0f, at.z * MetresAtMost);
    Owner().SetLocalScale({size, size, size});
}

void RegisterReachableSign(TypeRegistry& types) { AddComponent<ReachableSign>(types, "Game.ReachableSign"); }

}  // namespace Game
