#pragma once

#include <optional>
#include <vector>

#include "game/base/SceneSingleton.h"
#include "game/monetisation/DisplayAppCrossPromoInfo.h"
#include "platform/core/Routine.h"

namespace platform {
class Camera;
}
namespace Veltrane::UI {
class IFocusable;
}

namespace Game {

class GadsmePointerBlockHelper;

/// Controls the advertisements on billboards in the city: whether there are any, which of our own games they
/// show while the partner has no advertisement, and whether the player can tap them, which is only possible
/// during play.
class GadsmeBinding : public SceneSingleton<GadsmeBinding> {
public:
    static void Describe(TypeBuilder<GadsmeBinding>& type);

    static constexpr const char* GadsmeLayerName = "Billboard";  ///< layer of billboards that can be tapped
    /// Raised when the remote values have arrived. Passes IsGadsmeEnabled(), UseOnlyCP() and ForceClicable().
    static inline StaticEvent<bool, bool, bool> IsInitializedEvent;
    static inline Static<bool> IsGADSMEEnabled{false};

    bool forceClicableOnGameplay = false, useOnlyCP = false, useAllAvailableCP = false;
    Ref<Camera> gadsmeCamera;    ///< the camera that shows the billboards; null: the current camera
    Ref<Camera> gadsmeCameraUI;  ///< for menus with billboards, see SwitchCameraToUI()
    std::vector<std::string> crossPromoOrder;  ///< type ids of our games for billboards

    bool IsInitialized() const { return isInitialized; }  ///< the remote values are there
    bool IsGadsmeEnabled() const { return isGadsmeEnabled; }
    bool UseOnlyCP() const { return onlyCP; }  ///< true: advertise only our own games
    /// Whether the player can tap all billboards, even those whose placementClickDefault is false.
    bool ForceClicable() const { return areClicable; }

    void SetGadsmeCamera(Camera* value);
    void SwitchCameraToUI();
    /// Sets whether the player can tap billboards. If both `fromGameplay` and ForceClicable() are true, he
    /// always can, and `state` is ignored.
    void SetInteractions(bool state, bool fromGameplay);
    void SetCustomBlock(bool isBlocked);  ///< while true, billboards ignore taps
    static void SetClicableStateInSDK(bool state);
    /// A random game of ours for a billboard, or null if there is none. Games are only repeated after all
    /// were shown.
    DisplayAppCrossPromoInfo* GetCrossPromoInfo();
    void CrossPromoClicked(DisplayAppEnumType displayApp);

    void OnCreate() override;
    void OnStart() override;

private:
    static Routine WaitForValues(GadsmeBinding& self);
    void ZQPluginsBindingInitialized();
    void InitCrossPromoButtons();
    void WindowFocusedHandle(const Veltrane::UI::IFocusable& window);

    bool isInitialized = false, isGadsmeEnabled = false, onlyCP = false, areClicable = false;
    std::optional<bool> interactionsState;  ///< empty until it is set for the first time
    bool touchBlockedState = false;
    static inline Static<std::vector<std::string>> crossPromoPool;  ///< games not shown yet in this round
    Ref<GadsmePointerBlockHelper> pointerBlock;
};

}  // namespace Game
