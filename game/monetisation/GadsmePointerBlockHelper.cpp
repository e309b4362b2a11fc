#include "game/monetisation/GadsmePointerBlockHelper.h"

#include "game/base/LayerMasks.h"
#include "game/monetisation/GadsmeBinding.h"
#include "platform/input/Input.h"
#include "platform/physics/Physics.h"
#include "sdk/core/Core.h"
#include "sdk/host/InputService.h"

namespace Game {

void GadsmePointerBlockHelper::Describe(TypeBuilder<GadsmePointerBlockHelper>& type) {
    type.Method("EnableCheckingInput", &GadsmePointerBlockHelper::EnableCheckingInput);
}

bool GadsmePointerBlockHelper::IsPointerOverUi() {
    auto events = Core::Input ? Core::Input->EventSystem() : nullptr;
    return events && events->IsPointerOver();
}

void GadsmePointerBlockHelper::EnableCheckingInput(bool state, bool itsGadsme) {
    waitFramesToUnblockTouches = 0;
    if (std::exchange(isBlocked, false)) IsPointerBlockEvent.Raise(false);
    (itsGadsme ? statusGadsme : statusGoogleImmersive) = state;
    SetEnabled(statusGadsme || statusGoogleImmersive);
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
    } else if (pointer.phase == Pointer::Phase::Began && !blockGadsme) {
        if (auto camera = gadsmeCamera ? gadsmeCamera.Get() : googleImmersiveCamera.Get()) DoRaycast(*camera);
    }
}

void GadsmePointerBlockHelper::DoRaycast(const Camera& camera) {
    constexpr float ShareOfView = 0.7f;
    auto& pointers = Input::Current().Pointers();
    if (pointers.empty()) return;
    auto ray = camera.RayThrough(pointers[0].position);
    ray.length = camera.farthest * ShareOfView;
    auto hit = Physics::Current().Cast(ray);
    if (!hit || IsOn(MaskOf(GadsmeBinding::GadsmeLayerName), hit->collider->Owner())) return;
    waitFramesToUnblockTouches = 0;
    if (!std::exchange(isBlocked, true)) IsPointerBlockEvent.Raise(true);
}

void RegisterGadsmePointerBlockHelper(TypeRegistry& types) {
    AddComponent<GadsmePointerBlockHelper>(types, "Game.GadsmePointerBlockHelper");
}

}  // namespace Game
