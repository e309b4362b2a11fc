#include "game/missions/RaceCaller.h"

#include <algorithm>
#include <string>

#include "game/base/GameState.h"
#include "game/base/Remark.h"
#include "game/missions/RivalPace.h"

namespace Game {

void RaceCaller::Describe(TypeBuilder<RaceCaller>& type) { type.Field<&RaceCaller::rivals>(); }

void RaceCaller::OnEnable() { StartRoutine(Call(*this)); }

Routine RaceCaller::Call(RaceCaller& self) {
    // Seconds. `Interval` is the time between two checks. `Muddle` is the time after the start without
    // remarks, because the order of the cars still changes all the time. `Apart` is the time between two
    // remarks.
    constexpr float Interval = 1, Muddle = 7, Apart = 2;
    constexpr float End = 130;  // metres from the leading car to the finish, where the last remark is made
    while (!self.Look()) co_yield Seconds(Interval);
    co_yield Seconds(Muddle);
    std::optional<size_t> told, before;
    for (;; co_yield Seconds(Interval)) {
        auto now = self.Look();
        if (!now || GameState::IsPlayerAway) continue;
        if (now->left < End) co_return Remark::Make(now->ahead ? "race_end_behind" : "race_end_first");
        // Cars side by side overtake each other all the time: wait until the number stays the same for two
        // checks.
        if (std::exchange(before, now->ahead) != now->ahead || told == now->ahead) continue;
        told = now->ahead;
        Remark::Make("race_ahead_" + std::to_string(now->ahead));
        co_yield Seconds(Apart);
    }
}

std::optional<RaceCaller::Standing> RaceCaller::Look() const {
    std::optional<Standing> standing;
    for (auto& rival : rivals) {
        if (!rival || !rival->IsRacing()) continue;
        if (!standing) standing = {0, rival->PlayersLeft()};
        if (rival->Left() < rival->PlayersLeft()) ++standing->ahead;
        standing->left = std::min({standing->left, rival->Left(), rival->PlayersLeft()});
    }
    return standing;
}

void RegisterRaceCaller(TypeRegistry& types) { AddComponent<RaceCaller>(types, "Game.RaceCaller"); }

}  // namespace Game
