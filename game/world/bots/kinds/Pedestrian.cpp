#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/kinds/BotKind.h"
#include "platform/scene/SceneObject.h"

namespace Game {
namespace {

/// A bot that walks from waypoint to waypoint. Once it has been hurt, it never stops running.
class Pedestrian : public BotKind {
public:
    void Decide(PlayerAI& bot) const override {
        constexpr float Strolls = 0.8f;
        TurnBackWhereHeld(bot);
        if (!bot.FollowForcedOrder()) StrollOrStand(bot, Strolls);
    }
    void Begin(PlayerAI& bot, Action action) const override {
        action == Action::Running ? bot.Moving(bot.maxMoveSpeed) : BotKind::Begin(bot, action);
    }
    void Suffer(PlayerAI& bot) const override {
        bot.isfearful = false;  // or EndFlight() would stop the running
        bot.ForceFearfulRunning();
    }

private:
    /// Turns back when something blocks the way, for example a parked car, which the navigation map doesn't
    /// contain. Otherwise the bot would keep running against the car, and squeeze other people into the
    /// narrow gap beside it.
    static void TurnBackWhereHeld(PlayerAI& bot) {
        // Metres; if he has come no further since the last decision, something blocks him.
        constexpr float Least = 1;
        auto place = bot.Owner().Position();
        auto isHeld = (place - std::exchange(bot.decidedAt, place)).Length() < Least;
        if (!isHeld || bot.isStopped || !bot._travellingToTarget || !bot.currentWaypoint) return;
        bot.SetNextWaypoint(bot.currentWaypoint->GetNextAIWaypoint(bot.Forward() * -1),
                            bot.forceRunning ? "Running" : "Walking");
    }
};

}  // namespace

const BotKind& Pedestrians() {
    static const Pedestrian kind;
    return kind;
}

}  // namespace Game
