#pragma once

#include "game/base/SceneSingleton.h"
#include "platform/core/Math.h"

namespace platform {
class Camera;
}

namespace Game {

/// A tap that begins on something before a board is none on the board, until some frames after its end. Works
/// for two kits of boards, each with a camera of its own, while one of them wants it.
class GadsmePointerBlockHelper : public SceneSingleton<GadsmePointerBlockHelper> {
public:
    static void Describe(TypeBuilder<GadsmePointerBlockHelper>& type);

    static inline Static<bool> blockGadsme{true};  ///< the game isn't running
    static inline StaticEvent<bool> IsPointerBlockEvent;
    static bool IsPointerOverUi();

    void EnableCheckingInput(bool state, bool itsGadsme);
    void UpdateGadsmeCamera(Camera* camera) { gadsmeCamera = camera; }
    void UpdateGoogleImmersiveCamera(Camera* camera) { googleImmersiveCamera = camera; }
    /// Blocks the tap when something is before the boards where the pointer is.
    void DoRaycast(const Camera& camera);

    void OnFrame() override;

private:
    WeakRef<Camera> gadsmeCamera, googleImmersiveCamera;  ///< the second one where there is no first
    bool statusGadsme = false, statusGoogleImmersive = false;
    int32_t waitFramesToUnblockTouches = 0;
    bool isBlocked = false;
};

}  // namespace Game
