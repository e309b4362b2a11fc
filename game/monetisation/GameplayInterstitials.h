#pragma once

#include "game/base/IAdvertisements.h"

namespace Game {

/// Interrupts the running game for an advertisement, now and then and only in the first missions. The time
/// until then runs from the first remote values on and outlives scenes.
class GameplayInterstitials : public Component {
public:
    static void Describe(TypeBuilder<GameplayInterstitials>& type);

    float startInterval = 120, defaultInterval = 120;  ///< seconds of play; remote values come before them

    static inline Static<WeakRef<GameplayInterstitials>> Ins;
    static inline Static<float> TimeToInterstitial{120};
    static inline Static<bool> initialized{false};

    static void ResetInterval();  ///< puts the next one off

    void OnCreate() override;
    void OnFrame() override;

private:
    void ZQInited();
};

}  // namespace Game
