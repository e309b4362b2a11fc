#pragma once

#include <string>

#include "game/base/Static.h"
#include "platform/core/Routine.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// Shows and sounds a countdown until a race starts. Until then, the player's car keeps its brakes on.
Routine CountDown(int32_t seconds);

/// Counts down when it is enabled, then runs OnEndEvent.
class Countdown : public Component {
public:
    static void Describe(TypeBuilder<Countdown>& type);

    static inline StaticEvent<const std::string&> OnCount;  ///< passes the text to show for a second

    int32_t seconds = 3;
    AuthoredCalls OnEndEvent;

    void OnEnable() override;

private:
    static Routine Count(Countdown& self);
};

}  // namespace Game
