#pragma once

#include "game/base/IAdvertisements.h"

namespace Game {

/// Interrupts the running game for an interstitial (a full-screen advertisement) at regular intervals, but
/// only in the first missions. The countdown starts when the remote values are there, and goes on in the next
/// scene.
class GameplayInterstitials : public Component {
public:
    static void Describe(TypeBuilder<GameplayInterstitials>& type);

    /// Seconds of play until the first interstitial, and between later ones. Remote values replace them.
    float startInterval = 120, defaultInterval = 120;

    static inline Static<WeakRef<GameplayInterstitials>> Ins;
    static inline Static<float> TimeToInterstitial{120};  ///< seconds of play until the next interstitial
    static inline Static<bool> initialized{false};

    static void ResetInterval();  ///< begins a full interval until the next interstitial

    void OnCreate() override;
    void OnFrame() override;

private:
    void ZQInited();
};

}  // namespace Game
