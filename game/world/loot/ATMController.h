#pragma once

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class WorldText;

/// A cash machine that pays for a video. Each payout makes the next one, at any machine, larger.
class ATMController : public Component {
public:
    static void Describe(TypeBuilder<ATMController>& type);

    static inline const StoredInt MoreMoneyPerVideo{"AtmMoreMoneyPerVideo", 50};

    Ref<SceneObject> atmParent;  ///< shown while the player is near
    Ref<WorldText> cashText;
    bool isClicked = false;  ///< it has asked for the video that runs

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
