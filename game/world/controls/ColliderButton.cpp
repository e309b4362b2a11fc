#include "game/world/controls/ColliderButton.h"

#include <algorithm>

#include "game/base/Show.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/GameInput.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"

namespace Game {

void ColliderButton::Describe(TypeBuilder<ColliderButton>& type) {
    using T = ColliderButton;
    type.Field<&T::useEventSystem>()
        .Field<&T::disableObjectOnGameplay>()
        .Field<&T::maxTimeToClick>()
        .Field<&T::onDownObjects>()
        .Field<&T::OnButtonDown>()
        .Field<&T::OnButtonUp>()
        .Field<&T::OnButtonUpAsButton>();
}

void ColliderButton::OnCreate() { ShowDown(false); }

void ColliderButton::ShowDown(bool isDown) { SetAllActive(onDownObjects, isDown); }

bool ColliderButton::IsUnder(Vector2 pixel) const {
    auto manager = CameraManager::Ins->Get();
    auto camera = manager ? manager->GetActiveCamera() : nullptr;
    auto own = Find<Collider>();
    if (!camera || !own) return false;
    // Zones aren't solid, so they don't cover the button. The ray ignores them, unless the button's own
    // collider is a zone.
    auto zones = own->isZone ? Zones::Count : Zones::Skip;
    auto hit = Physics::Current().Cast(camera->RayThrough(pixel), Layers::All, zones);
    return hit && &hit->collider->Owner() == &Owner();
}

void ColliderButton::OnFrame() {
    auto& pointers = Input::Current().Pointers();
    if (pointers.empty()) return;
    auto& pointer = pointers[0];
    if (pointer.phase == Pointer::Phase::Began) {
        isPressed = IsUnder(pointer.position);
        pressedAt = pointer.position;
        if (isPressed) Press(pointer.position);
    } else if (pointer.phase == Pointer::Phase::Ended && std::exchange(isPressed, false)) {
        auto isTap = !GameInput::IsDrag(pointer.position - pressedAt) && IsUnder(pointer.position);
        RaiseUp(canMouseUp, OnButtonUp);
        if (isTap) RaiseUp(canMouseUpAsButton, OnButtonUpAsButton);
    } else if (pointer.phase == Pointer::Phase::Cancelled && std::exchange(isPressed, false)) {
        ShowDown(false);
    }
}

void ColliderButton::Press(Vector2 pixel) {
    auto isCovered = useEventSystem && GameInput::IsCovered(pixel);
    canMouseUp = canMouseUpAsButton = !isCovered;
    if (isCovered) return;
    ShowDown(true);
    clickTime = World().Time().UnscaledTime();
    OnButtonDown.Run();
}

void ColliderButton::RaiseUp(bool& isAllowed, const AuthoredCalls& event) {
    if (!std::exchange(isAllowed, false)) return;
    ShowDown(false);
    auto isLate = maxTimeToClick > 1e-5f && World().Time().UnscaledTime() - clickTime > maxTimeToClick;
    if (!isLate) event.Run();
}

void RegisterColliderButton(TypeRegistry& types) {
    AddComponent<ColliderButton>(types, "Game.ColliderButton");
}

}  // namespace Game
