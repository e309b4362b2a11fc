#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// Tells once when the player leaves the game and once when he is back: a game without the focus counts as
/// left, whether it is paused besides or not. T derives from it and has an event of its own.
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
