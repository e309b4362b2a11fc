#include "game/missions/Countdown.h"

#include "game/base/GameState.h"
#include "game/base/LocalizeString.h"
#include "game/base/PlaySound.h"
#include "game/world/vehicles/StartHold.h"

namespace Game {

static void Tell(const std::string& words, std::string_view sound) {
    Countdown::OnCount.Raise(words);
    PlaySound(sound);
}

Routine CountDown(int32_t seconds) {
    StartHold hold;  // ends with the routine, also when the race is cancelled
    hold.Take();
    for (; seconds > 0; --seconds) {
        Tell(std::to_string(seconds), "count");
        co_yield Seconds(1);
        // Wait while a menu is open, because it would hide the countdown.
        co_yield Until([] { return !GameState::IsPlayerAway; });
    }
    Tell(LocalizeString::GetLocalizeOrKey("race_go"), "count_end");
}

void Countdown::Describe(TypeBuilder<Countdown>& type) {
    type.Field<&Countdown::seconds>().Field<&Countdown::OnEndEvent>();
}

void Countdown::OnEnable() { StartRoutine(Count(*this)); }

Routine Countdown::Count(Countdown& self) {
    auto counting = self.StartRoutine(CountDown(self.seconds));
    co_yield counting;
    self.OnEndEvent.Run();
}

void RegisterCountdown(TypeRegistry& types) { AddComponent<Countdown>(types, "Game.Countdown"); }

}  // namespace Game
