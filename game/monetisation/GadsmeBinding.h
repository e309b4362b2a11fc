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

/// The advertisements on the city's boards: whether there are any, which of our own games they show while no
/// partner has something, and when they can be tapped, which is only in the running game.
class GadsmeBinding : public SceneSingleton<GadsmeBinding> {
public:
    static void Describe(TypeBuilder<GadsmeBinding>& type);

    static constexpr const char* GadsmeLayerName = "Billboard";  ///< on which boards are tapped
    /// Whether there are any, whether they show only our own games, whether all can be tapped
    static inline StaticEvent<bool, bool, bool> IsInitializedEvent;
    static inline Static<bool> IsGADSMEEnabled{false};

    bool forceClicableOnGameplay = false, useOnlyCP = false, useAllAvailableCP = false;
    Ref<Camera> gadsmeCamera;    ///< the boards count as seen through it; none: the one that shows the scene
    Ref<Camera> gadsmeCameraUI;  ///< in its place while a menu shows them
    std::vector<std::string> crossPromoOrder;  ///< type ids of our games

    bool IsInitialized() const { return isInitialized; }  ///< what the event tells is known
    bool IsGadsmeEnabled() const { return isGadsmeEnabled; }
    bool UseOnlyCP() const { return onlyCP; }           ///< no partner's
    bool ForceClicable() const { return areClicable; }  ///< also boards that are only to be seen

    void SetGadsmeCamera(Camera* value);
    void SwitchCameraToUI();
    /// Whether boards can be tapped. Some always can while one plays.
    void SetInteractions(bool state, bool fromGameplay);
    void SetCustomBlock(bool isBlocked);  ///< the tap began on something before a board
    static void SetClicableStateInSDK(bool state);
    /// Our next game for a board: each comes once before any comes again.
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
    std::optional<bool> interactionsState;  ///< none before the values are there
    bool touchBlockedState = false;
    static inline Static<std::vector<std::string>> crossPromoPool;  ///< of this round
    Ref<GadsmePointerBlockHelper> pointerBlock;
};

}  // namespace Game
