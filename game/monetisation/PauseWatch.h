#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// Raises ApplicationPausedEvent once when the player leaves the game, and once when he returns. The game
/// counts as left when it is paused or loses the focus. Each derived class T has an event of its own.
template <class T>
class PauseWatch : public Component {
public:
    static inline Static<bool> IsApplicationPaused{false};
    static inline StaticEvent<bool> ApplicationPausedEvent;

    void OnApplicationPause(bool isPaused) override { SetPauseState(isPaused); }
    void OnApplicationFocus(bool hasFocus) override { SetPauseState(!hasFocus); }

private:
    static void SetPauseState(bool isPaused) {
        if (std::exchange(*IsApplicationPaused, isPaused) != isPaused)
            ApplicationPausedEvent.RaiseLogged("A listener of pauses failed: ", isPaused);
    }
};

}  // namespace Game
