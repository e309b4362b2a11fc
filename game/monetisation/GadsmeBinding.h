#pragma once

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
    std::vector<std::string> crossPromoOrder;  ///< type ids of our games

    bool IsInitialized() const { return isInitialized; }  ///< what the event tells is known
    bool IsGadsmeEnabled() const { return isGadsmeEnabled; }
    bool UseOnlyCP() const { return onlyCP; }           ///< no partner's
    bool ForceClicable() const { return areClicable; }  ///< also boards that are only to be seen

    void SetGadsmeCamera(Camera* value);  ///< the boards count as seen through it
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
    void SetInteractions(bool state);
    void SetCustomBlock(bool isBlocked);
    void TellKit() const;

    bool isInitialized = false, isGadsmeEnabled = false, onlyCP = false, areClicable = false;
    bool interactionsState = false, touchBlockedState = false;
    static inline Static<std::vector<std::string>> crossPromoPool;  ///< of this round
    Ref<GadsmePointerBlockHelper> pointerBlock;
    ScopedConnection cameras, focus, values, blocks;
};

}  // namespace Game
