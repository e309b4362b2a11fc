#pragma once

#include <string>

#include "game/base/Static.h"
#include "platform/core/Routine.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// The seconds until the rivals leave, seen and heard. The player needn't wait for them.
Routine CountDown(int32_t seconds);

/// Counts as soon as it is switched on.
class Countdown : public Component {
public:
    static void Describe(TypeBuilder<Countdown>& type);

    static inline StaticEvent<const std::string&> OnCount;  ///< what to show, for a second

    int32_t seconds = 3;
    AuthoredCalls OnEndEvent;

    void OnEnable() override;

private:
    static Routine Count(Countdown& self);
};

}  // namespace Game
