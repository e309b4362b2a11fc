#pragma once

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class WorldText;

/// A cash machine that pays for watching an advertisement. Each payout raises the next one, at all machines.
class ATMController : public Component {
public:
    static void Describe(TypeBuilder<ATMController>& type);

    /// The part of the payout that grows with each advertisement.
    static inline const StoredInt MoreMoneyPerVideo{"AtmMoreMoneyPerVideo", 50};

    Ref<SceneObject> atmParent;  ///< shown while the player is near
    Ref<WorldText> cashText;
    bool isClicked = false;  ///< whether the running advertisement was requested at this machine

    static int32_t RoundTo(float value, int32_t roundTo);
    static int32_t Payout();

    void OnClick();

    void OnEnable() override;
    void OnStart() override;

private:
    void ShowPayout();
    bool IsAvailable() const;
    static Routine Watch(ATMController& self);
};

}  // namespace Game
