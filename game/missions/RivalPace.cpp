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
/// passes the seconds since its last call, without the time that the player spent in menus.
bool RivalPace::HasPlayerGivenUp(float seconds) {
    // `Nearer` is in metres: a player who comes nearer by less makes no progress. `Patience` is in seconds.
    constexpr float Nearer = 5, Patience = 30;
    if (player.left < playersNearest - Nearer) {
        playersNearest = player.left;
        playersDelay = 0;
    } else {
        playersDelay += seconds;
    }
    return !PlayerInteraction::PlayerInVehicle() || playersDelay > Patience;
}

Routine RivalPace::Pace(RivalPace& self) {
    constexpr float Interval = 0.5f;  // seconds
    // The rival's intended lead over the player, in metres. It changes from `LeadAtFirst` at the start to
    // `LeadAtLast` at the finish; a negative lead means behind the player.
    constexpr float LeadAtFirst = 30, LeadAtLast = -70;
    // The rival drives as fast as the player while his lead is as intended. For each metre that it is larger
    // or smaller, he drives slower or faster by 1 / `Range` of the player's speed. `Slowest` is his lowest
    // speed, as a share of his full speed.
    constexpr float Range = 60, Slowest = 0.1f;
    // From `Behind` metres behind the player to `Sight` metres ahead of him, the rival drives at least
    // `Waiting` times as fast as the player: otherwise he would seem to let the player win. Further away, the
    // player doesn't see that the rival waits.
    constexpr float Behind = 15, Sight = 120, Waiting = 0.6f;
    // Seconds over which the player's speed is averaged. This is long, so that the rivals drive on when the
    // player has crashed.
    constexpr float Averaged = 40;
    // Metres. A car that the player has to ram has no finish, so its intended lead changes over this
    // distance. Then even bad drivers reach the car.
    constexpr float Chase = 1000;
    auto driver = self.Find<CarAI>();
    if (!driver) co_return;
    // A car that the player has to ram always waits for him, even if he seems to have given up.
    auto isChased = self.Find<RamTarget>() != nullptr;
    for (;;) {
        co_yield Seconds(Interval);
        auto player = Player::Instance->Get();
        if (!player || !driver->canDrive || GameState::IsPlayerAway) continue;
        if (!self.KnowsCourse()) self.FindCourse(*driver);
        if (!self.KnowsCourse()) continue;
        auto playersLeft = self.player.left;
        self.Follow(self.own, self.Owner().Position());
        self.Follow(self.player, player->Owner().Position());
        auto speed = (playersLeft - self.player.left) / Interval * 3.6f;  // km/h, like desiredSpeed
        self.playersPace = Mix(self.playersPace, Share(speed / driver->desiredSpeed), Interval / Averaged);

        // The course of a chase passes the same places several times, so it doesn't tell who is ahead.
        auto ahead = isChased ? (self.Owner().Position() - player->Owner().Position()).Length()
                              : self.player.left - self.own.left;
        auto driven = self.left.front() - self.own.left;
        auto lead = Mix(LeadAtFirst, LeadAtLast, driven / (isChased ? Chase : self.left.front()));
        auto least = ahead > -Behind && ahead < Sight ? Waiting : 0;
        auto pace = self.playersPace * std::max(1 - (ahead - lead) / Range, least);
        auto waits = isChased || !self.HasPlayerGivenUp(Interval);
        driver->pace = waits ? std::clamp(pace, Slowest, 1.0f) : 1;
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
    playersPace = 0.5f;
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
