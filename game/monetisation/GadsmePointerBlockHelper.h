#pragma once

#include "game/base/SceneSingleton.h"
#include "platform/render/Camera.h"

namespace Game {

/// Prevents taps on billboards through other objects: raises IsPointerBlockEvent with true when a tap begins
/// on an object that isn't a billboard, and with false some frames after the tap has ended. Works for two
/// billboard libraries with a camera each. It is disabled while neither library needs it, see
/// EnableCheckingInput().
class GadsmePointerBlockHelper : public SceneSingleton<GadsmePointerBlockHelper> {
public:
    static void Describe(TypeBuilder<GadsmePointerBlockHelper>& type);

    static inline Static<bool> blockGadsme{true};  ///< if set, billboards ignore taps, for example in menus
    static inline StaticEvent<bool> IsPointerBlockEvent;
    static bool IsPointerOverUi();

    /// Enables or disables this component for one of the two billboard libraries: the one that uses
    /// gadsmeCamera if `itsGadsme` is set, otherwise the one that uses googleImmersiveCamera.
    void EnableCheckingInput(bool state, bool itsGadsme);
    void UpdateGadsmeCamera(Camera* camera) { gadsmeCamera = camera; }
    void UpdateGoogleImmersiveCamera(Camera* camera) { googleImmersiveCamera = camera; }
    /// Blocks the tap if the pointer is on something other than a billboard.
    void DoRaycast(const Camera& camera);

    void OnFrame() override;

private:
    WeakRef<Camera> gadsmeCamera, googleImmersiveCamera;  ///< the second is used if the first is null
    bool statusGadsme = false, statusGoogleImmersive = false;
    int32_t waitFramesToUnblockTouches = 0;
    bool isBlocked = false;
};

}  // namespace Game
