#include "game/missions/RivalPace.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "game/base/GameState.h"
#include "game/base/Smoothing.h"
#include "game/missions/MissionController.h"
#include "game/missions/RamTarget.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/CarAI.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/core/Random.h"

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

/// Whether the player sits in no vehicle, or hasn't come nearer to the finish for half a minute. Call it once
/// in each `Interval`, except while the player is in a menu.
bool RivalPace::HasPlayerGivenUp() {
    // `Nearer` is in metres: a player who comes nearer by less makes no progress. `Patience` is in seconds.
    constexpr float Nearer = 5, Patience = 30;
    if (player.left < playersNearest - Nearer) {
        playersNearest = player.left;
        playersDelay = 0;
    } else {
        playersDelay += Interval;
    }
    return !PlayerInteraction::PlayerInVehicle() || playersDelay > Patience;
}

Routine RivalPace::Pace(RivalPace& self) {
    constexpr float Slowest = 0.1f;  // share of the full speed; the rival never stops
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
        auto pace = isChased                  ? self.ChasedPace(speed / driver->desiredSpeed)
                    : self.HasPlayerGivenUp() ? 1
                                              : self.RacingPace(speed / PlayersFullSpeed(*driver));
        driver->pace = std::max(std::min(pace, self.SafeSpeed() / driver->desiredSpeed), Slowest);
    }
}

float RivalPace::PlayersFullSpeed(const CarAI& driver) {
    auto seated = Player::Instance->Get()->Find<PlayerInteraction>();
    auto vehicle = seated ? seated->_myVehicle() : nullptr;
    auto car = vehicle ? vehicle->Find<CarController>() : nullptr;
    return car ? car->maxSpeedKMH : driver.desiredSpeed;
}

/// The rival's speed in a race. `playersSpeed` is the player's speed now. Both are shares of the full speed
/// of their own cars.
float RivalPace::RacingPace(float playersSpeed) {
    // In the player's average speed, his present speed has `Latest` times the weight of a plain average. A
    // player who gets no further for `Crash` seconds has crashed: the rest of the delay isn't averaged, or it
    // would slow the rivals, too.
    constexpr float Latest = 2, Crash = 5;
    if (playersDelay < Crash) {
        seconds += Interval;
        playersPace = Mix(playersPace, Share(playersSpeed), Latest * Interval / seconds);
    }
    // The intended leads over the player in metres; a negative lead means behind him. The fastest rival
    // follows him until he attacks towards the finish (`finalLead`). The slowest one stays further behind, so
    // that they don't drive nose to tail.
    constexpr float FastestAtFirst = -10, Slowest = -60;
    // For each metre that the lead is too small or too large, the rival drives faster or slower by 1 /
    // `Range`, but at most by `Most`: the player doesn't notice that, and a late crash costs him the race.
    constexpr float Range = 100, Most = 0.25f;
    constexpr float Easier = 50;  // metres that he stays further behind after each defeat of the player
    auto driven = 1 - own.left / left.front();
    auto lead = Mix(Slowest, Mix(FastestAtFirst, finalLead, driven * driven), strength) -
                Easier * static_cast<float>(MissionController::defeats);
    auto missing = lead - (player.left - own.left);
    return playersPace * std::clamp(1 + missing / Range, 1 - Most, 1 + Most);
}

/// The speed of a car that the player has to ram, as a share of its full speed. It gets slower until even bad
/// drivers reach it. `playersSpeed` is the player's speed now, as a share of the same speed.
float RivalPace::ChasedPace(float playersSpeed) {
    // The intended lead over the player in metres, at the start and after `Chase` metres
    constexpr float LeadAtFirst = 30, LeadAtLast = -70, Chase = 1000;
    // The car drives as fast as the player while its lead is as intended. For each metre that the lead is
    // larger or smaller, it drives slower or faster by 1 / `Range` of the player's speed.
    constexpr float Range = 60;
    // Up to `Sight` metres ahead of the player, the car drives at least `Waiting` times as fast as he does.
    // Further away, he doesn't see that it waits.
    constexpr float Sight = 120, Waiting = 0.6f;
    constexpr float Averaged = 40;  // seconds over which the player's speed is averaged
    playersPace = Mix(playersPace, Share(playersSpeed), Interval / Averaged);
    // The course passes the same places several times, so it doesn't tell who is ahead.
    auto ahead = (Owner().Position() - Player::Instance->Get()->Owner().Position()).Length();
    auto lead = Mix(LeadAtFirst, LeadAtLast, (left.front() - own.left) / Chase);
    return std::min(playersPace * std::max(1 - (ahead - lead) / Range, ahead < Sight ? Waiting : 0), 1.0f);
}

/// The speed, in km/h, from which the rival can still brake for the bends ahead of him.
float RivalPace::SafeSpeed() const {
    constexpr float Grip = 13, Braking = 4;  // m/s²
    // Numbers of waypoints. The next `Ahead` are checked. The bend at each is measured between the waypoints
    // that are `Around` before and after it.
    constexpr size_t Ahead = 10, Around = 2;
    auto safe = std::numeric_limits<float>::max();  // the square of the speed in m/s
    for (auto i = std::max(own.nearest + 1, Around); i <= own.nearest + Ahead && i + Around < course.size();
         ++i) {
        auto in = course[i] - course[i - Around], out = course[i + Around] - course[i];
        auto bend = AngleBetween({in.x, in.z}, {out.x, out.z}) * DegreesToRadians;
        auto radius = (in.Length() + out.Length()) / 2 / std::max(bend, 0.01f);
        safe = std::min(safe, Grip * radius + 2 * Braking * std::max(own.left - left[i], 0.0f));
    }
    return std::sqrt(safe) * 3.6f;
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
    // Everybody drives off at full speed: the average begins as if the player had done so for three seconds.
    playersPace = 1;
    seconds = 3;
    finalLead = Random::Current().Range(-15.0f, 25.0f);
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
