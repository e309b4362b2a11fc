#include "game/world/controls/ReachableSign.h"

#include <algorithm>
#include <cmath>

#include "game/base/IHintArrow.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/people/Player.h"
#include "platform/core/TypeSource.h"
#include "platform/device/Screen.h"
#include "platform/render/Camera.h"
#include "platform/scene/SceneObject.h"

namespace Game {

void ReachableSign::Describe(TypeBuilder<ReachableSign>& type) { type.Field<&ReachableSign::staysAbove>(); }

/// Moves a sign to the right when the arrow over the player's head would cover it. To the right of the arrow,
/// the player's body hides less of the sign, too.
static Vector2 BesideArrow(Vector2 place, const Camera& camera, float height) {
    // The sign and the arrow overlap if their middles are closer than `Aside` horizontally and `Above`
    // vertically. Both are shares of the screen's height.
    constexpr float Aside = 0.12f, Above = 0.16f;
    auto player = Player::Instance->Get();
    auto arrow = player ? dynamic_cast<const Component*>(player->hintArrow.Get()) : nullptr;
    if (!arrow) return place;
    auto at = camera.ToScreen(arrow->Owner().Position());
    auto isBehind =
        std::abs(place.x - at.x) < Aside * height && std::abs(place.y - at.y) < Above * height && at.z > 0;
    return isBehind ? Vector2{at.x + Aside * height, place.y} : place;
}

void ReachableSign::OnLateFrame() {
    // The sign's middle stays at least this far from the edges of the screen, so that the controls there
    // don't cover the sign. All are shares of the screen's height. `Above` also leaves room for the letter of
    // the sign's key.
    constexpr float Aside = 0.32f, Above = 0.32f, Below = 0.42f;
    // The sign's largest scale for each metre between camera and parent, so that it never hides the parent.
    constexpr float MetresAtMost = 0.18f;
    auto cameras = CameraManager::Ins->Get();
    auto camera = cameras ? cameras->GetActiveCamera() : nullptr;
    auto parent = Owner().Parent();
    if (!camera || !parent) return;
    auto at = camera->ToScreen(parent->Position());
    // If the parent is behind the camera, leave the sign there, out of sight.
    if (at.z <= camera->nearest) return Owner().SetLocalPosition({});
    auto& free = Screen::Current().SafeArea();
    auto height = Screen::Current().Size().y;
    Vector2 place{std::clamp(at.x, free.x + Aside * height, free.Right() - Aside * height),
                  std::clamp(at.y, free.y + Below * height, free.Top() - Above * height)};
    auto size = std::min(1.0f, at.z * MetresAtMost);
    if (staysAbove) {
        Owner().SetPosition(parent->Position());
    } else {
        constexpr float Before = 1;  // metres from the camera, so that no lamp or car hides the sign
        Owner().SetPosition(camera->ToWorld(BesideArrow(place, *camera, height), Before));
        size *= Before / at.z;
    }
    Owner().SetRotation(camera->Owner().Rotation());
    Owner().SetLocalScale({size, size, size});
}

void RegisterReachableSign(TypeRegistry& types) { AddComponent<ReachableSign>(types, "Game.ReachableSign"); }

}  // namespace Game
