#include "game/monetisation/GadsmePointerBlockHelper.h"

#include "game/base/LayerMasks.h"
#include "game/monetisation/GadsmeBinding.h"
#include "platform/input/Input.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"

namespace Game {

void GadsmePointerBlockHelper::EnableCheckingInput(bool state) {
    waitFramesToUnblockTouches = 0;
    if (std::exchange(isBlocked, false)) IsPointerBlockEvent.Raise(false);
    SetEnabled(state);
}

void GadsmePointerBlockHelper::OnFrame() {
    constexpr int32_t FramesAfterRelease = 3;
    if (waitFramesToUnblockTouches > 0 && --waitFramesToUnblockTouches == 0 &&
        std::exchange(isBlocked, false))
        IsPointerBlockEvent.Raise(false);
    auto& pointers = Input::Current().Pointers();
    if (pointers.empty()) return;
    auto& pointer = pointers[0];
    if (pointer.phase == Pointer::Phase::Ended || pointer.phase == Pointer::Phase::Cancelled) {
        waitFramesToUnblockTouches = FramesAfterRelease;
    } else if (pointer.phase == Pointer::Phase::Began && !blockGadsme &&
               IsSomethingBefore(pointer.position)) {
        waitFramesToUnblockTouches = 0;
        if (!std::exchange(isBlocked, true)) IsPointerBlockEvent.Raise(true);
    }
}

bool GadsmePointerBlockHelper::IsSomethingBefore(Vector2 pixel) const {
    constexpr float ShareOfView = 0.7f;
    if (!gadsmeCamera) return false;
    auto ray = gadsmeCamera->RayThrough(pixel);
    ray.length = gadsmeCamera->farthest * ShareOfView;
    auto hit = Physics::Current().Cast(ray);
    return hit && !IsOn(MaskOf(GadsmeBinding::GadsmeLayerName), hit->collider->Owner());
}

void RegisterGadsmePointerBlockHelper(TypeRegistry& types) {
    AddComponent<GadsmePointerBlockHelper>(types, "Game.GadsmePointerBlockHelper");
}

}  // namespace Game
