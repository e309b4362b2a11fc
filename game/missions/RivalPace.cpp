#include "game/missions/RivalPace.h"

#include <algorithm>
#include <limits>

#include "game/base/GameState.h"
#include "game/base/Smoothing.h"
#include "game/missions/RamTarget.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/CarAI.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"

namespace Game {

void RivalPace::OnEnable() { StartRoutine(Pace(*this)); }

bool RivalPace::IsRacing() const {
    auto driver = Find<CarAI>();
    return driver && driver->canDrive && KnowsCourse();
}

/// Whether `course` leads through the whole race. On a circuit, the finish is next to the start. So, until
/// the rival has crossed the start line, FindCourse() finds only the few metres to the finish.
bool RivalPace::KnowsCourse() const {
    constexpr float Shortest = 100;  // metres
    return !left.empty() && left.front() > Shortest;
}

/// Whether the player sits in no vehicle, or hasn't come nearer to the finish for half a minute. The caller
/// passes the seconds since its last call.
bool RivalPace::HasPlayerGivenUp(float seconds) {
    // `Nearer` is in metres: a player who comes nearer by less makes no progress. `Patience` is in seconds.
    constexpr float Nearer = 5, Patience = 30;
    if (player.left < playersNearest - Nearer) {
        playersNearest = player.left;
        playersDelay = 0;
    } else if (!GameState::IsPlayerAway) {
        playersDelay += seconds;
    }
    return !PlayerInteraction::PlayerInVehicle() || playersDelay > Patience;
}

Routine RivalPace::Pace(RivalPace& self) {
    constexpr float Interval = 0.5f;  // seconds
    // The rival's lowest speed, as a share of his full speed. It is `Slowest` while he is less than `Near`
    // metres ahead of the player, and falls to `SlowestUnseen` at `Far` metres, where the player can't see
    // him.
    constexpr float Slowest = 0.35f, SlowestUnseen = 0.2f, Near = 60, Far = 160;
    // Metres. The rival's intended lead over the player changes from `LeadAtFirst` at the start to
    // `LeadAtLast` at the finish; a negative lead means behind the player. If the rival's
    // lead is larger than intended, he slows down: by 1 / `Range` of his full speed for each metre too much.
    constexpr float LeadAtFirst = 40, LeadAtLast = -120, Range = 100;
    auto driver = self.Find<CarAI>();
    if (!driver) co_return;
    // A car that the player has to ram always waits for him, even if he seems to have given up.
    auto isChased = self.Find<RamTarget>() != nullptr;
    for (;;) {
        co_yield Seconds(Interval);
        auto player = Player::Instance->Get();
        if (!player || !driver->canDrive) continue;
        if (!self.KnowsCourse()) self.FindCourse(*driver);
        if (!self.KnowsCourse()) continue;
        self.Follow(self.own, self.Owner().Position());
        self.Follow(self.player, player->Owner().Position());
        auto ahead = self.player.left - self.own.left;
        auto lead = Mix(LeadAtLast, LeadAtFirst, self.own.left / self.left.front());
        auto least = Mix(Slowest, SlowestUnseen, std::clamp((ahead - Near) / (Far - Near), 0.0f, 1.0f));
        auto waits = isChased || !self.HasPlayerGivenUp(Interval);
        driver->pace = waits ? std::clamp(1 - (ahead - lead) / Range, least, 1.0f) : 1;
    }
}

void RivalPace::FindCourse(const CarAI& driver) {
    constexpr size_t Most = 1000;  // ends the search if the waypoints form a ring
    course.clear();
    auto next = driver.currentWaypoint ? driver.currentWaypoint->Find<AIWaypointSystem>() : nullptr;
    for (; next && course.size() < Most;
         next = next->nextWaypoints.empty() ? nullptr : next->nextWaypoints.front().Get())
        course.push_back(next->Owner().Position());
    left.assign(course.size(), 0);
    for (auto i = course.size(); i-- > 1;) left[i - 1] = left[i] + (course[i] - course[i - 1]).Length();
    own = player = {};
    playersNearest = std::numeric_limits<float>::max();
    playersDelay = 0;
}

/// Updates how far the rival or the player has got. It searches only the next part of the course: on a
/// circuit, a car at the start would otherwise seem to be at the finish.
void RivalPace::Follow(Runner& runner, const Vector3& place) const {
    constexpr float Ahead = 300;  // metres
    auto nearest = runner.nearest;
    for (auto i = nearest; i < course.size() && left[runner.nearest] - left[i] < Ahead; ++i) {
        if ((course[i] - place).Length() < (course[nearest] - place).Length()) nearest = i;
    }
    runner.nearest = nearest;
    auto corner = std::min(nearest + 1, course.size() - 1);
    runner.left = left[corner] + (course[corner] - place).Length();
}

void RegisterRivalPace(TypeRegistry& types) { AddComponent<RivalPace>(types, "Game.RivalPace"); }

}  // namespace Game
