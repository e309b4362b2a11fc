#include "game/world/bots/kinds/BotKind.h"

namespace Game {
namespace {

/// A bot that stands until it sees an enemy. Then it runs from waypoint to waypoint and shoots in between.
class PatrolShooter : public Shooter {
public:
    void Decide(PlayerAI& bot) const override {
        constexpr float Sight = 100;
        bot.SetEnemyTarget(FindTarget(bot, Sight));
        if (bot.FollowForcedOrder() || !bot.enemyTarget) return;
        bot.ChangeAction(bot.keepShooting ? Action::Shooting : Action::Running);
    }
    void Begin(PlayerAI& bot, Action action) const override {
        if (action == Action::Shooting) bot.Stop();
        if (action == Action::Running) bot.GoToNextWaypoint("Walking");
        BotKind::Begin(bot, action);
    }
    float Persistence(PlayerAI&) const override { return 4; }

    void Act(PlayerAI& bot) const override {
        if (bot.CurrentAction == Action::Shooting) Fight(bot);
    }
    void MeetEnemy(PlayerAI& bot) const override { bot.ChangeAction(Action::Shooting); }
    void ReachEnemy(PlayerAI& bot) const override {
        if (bot.CurrentAction == Action::Running) return bot.ChangeAction(Action::Shooting);
        bot._travellingToTarget = false;
        bot.OnDestinationTargetReachedEvent.Raise();
        bot.GoToNextWaypoint("Walking");
        bot.ChangeAction(Action::Walking);
    }
};

}  // namespace

const BotKind& PatrolShooters() {
    static const PatrolShooter kind;
    return kind;
}

}  // namespace Game
