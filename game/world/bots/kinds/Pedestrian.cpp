#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/kinds/BotKind.h"
#include "platform/scene/SceneObject.h"

namespace Game {
namespace {

/// Walks from waypoint to waypoint, and runs for good once it was hurt.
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
        bot.isfearful = false;  // fright passes, this doesn't
        bot.ForceFearfulRunning();
    }

private:
    /// The map doesn't know where cars stand. Who ran on against one would press others into the gap beside
    /// it.
    static void TurnBackWhereHeld(PlayerAI& bot) {
        constexpr float Least = 0.5f;  // metres since the last decision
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
