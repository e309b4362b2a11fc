#include "game/missions/RivalPace.h"

#include <algorithm>

#include "game/base/Smoothing.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/CarAI.h"
#include "game/world/people/Player.h"

namespace Game {

void RivalPace::OnEnable() { StartRoutine(Pace(*this)); }

Routine RivalPace::Pace(RivalPace& self) {
    constexpr float Interval = 0.5f, Slowest = 0.35f;
    constexpr float LeadAtFirst = 40, LeadAtLast = -120, Range = 100;  // metres
    auto driver = self.Find<CarAI>();
    if (!driver) co_return;
    for (;;) {
        co_yield Seconds(Interval);
        auto player = Player::Instance->Get();
        if (!player || !driver->canDrive) continue;
        if (self.course.size() < 2)
            self.FindCourse(*driver);  // at first he may touch the finish of a round one
        if (self.course.size() < 2) continue;
        self.Follow(self.own, self.Owner().Position());
        self.Follow(self.player, player->Owner().Position());
        auto ahead = self.player.left - self.own.left;
        auto lead = Mix(LeadAtLast, LeadAtFirst, self.own.left / self.left.front());
        driver->pace = std::clamp(1 - (ahead - lead) / Range, Slowest, 1.0f);
    }
}

void RivalPace::FindCourse(const CarAI& driver) {
    constexpr size_t Most = 1000;  // some go round and round
    course.clear();
    auto next = driver.currentWaypoint ? driver.currentWaypoint->Find<AIWaypointSystem>() : nullptr;
    for (; next && course.size() < Most;
         next = next->nextWaypoints.empty() ? nullptr : next->nextWaypoints.front().Get())
        course.push_back(next->Owner().Position());
    left.assign(course.size(), 0);
    for (auto i = course.size(); i-- > 1;) left[i - 1] = left[i] + (course[i] - course[i - 1]).Length();
    own = player = {};
}

/// Only some way ahead: the finish may lie beside the start.
void RivalPace::Follow(Runner& runner, const Vector3& place) const {
    constexpr float Ahead = 300;  // metres
    auto nearest = runner.next;
    for (auto i = nearest; i < course.size() && left[runner.next] - left[i] < Ahead; ++i) {
        if ((course[i] - place).Length() < (course[nearest] - place).Length()) nearest = i;
    }
    runner.next = nearest;
    auto corner = std::min(nearest + 1, course.size() - 1);
    runner.left = left[corner] + (course[corner] - place).Length();
}

void RegisterRivalPace(TypeRegistry& types) { AddComponent<RivalPace>(types, "Game.RivalPace"); }

}  // namespace Game
