#include <algorithm>

#include "game/world/bots/kinds/BotKind.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

/// A bot that guards its protectedObject. It shoots at enemies who come near, follows them a little way, and
/// returns.
class GuardShooter : public Shooter {
public:
    float Persistence(PlayerAI&) const override { return 1; }

    void Act(PlayerAI& bot) const override {
        if (!bot.protectedObject) return;
        LookAround(bot);
        // Metres. The bot shoots at an enemy within `Range`. It follows him while it is within `Leash` of the
        // protected object. It is back at its post when it is within `AtPost` of it.
        constexpr float Range = 35, Leash = 20, AtPost = 1;
        // Seconds until it looks for enemies again. On the way back, `AfterChase` is set anew in each frame,
        // so the bot looks for enemies only once it is at its post: after `Soon`.
        constexpr float AfterChase = 30, Soon = 0.3f;
        auto& post = bot.tmpPos = bot.protectedObject->ToWorld().Apply(bot.protectedObjectOffset);
        if (bot.enemyTarget && bot.DistanceTo(bot.enemyTarget->Position()) < Range) {
            Fight(bot);
        } else if (bot.enemyTarget && bot.DistanceTo(bot.protectedObject->Position()) < Leash) {
            bot.SetMovePosition(bot.enemyTarget->Position(), bot.maxMoveSpeed);
        } else if (bot.DistanceTo(post) > AtPost) {
            bot.SetMovePosition(post, bot.maxMoveSpeed);
            bot.enemyTarget = nullptr;
            bot.enemyTargetCheckInterval = AfterChase;
        } else {
            bot.enemyTarget = nullptr;
            bot.enemyTargetCheckInterval = std::min(bot.enemyTargetCheckInterval, Soon);
            bot.ChangeAction(Action::Idle);
        }
    }

private:
    static void LookAround(PlayerAI& bot) {
        constexpr float Sight = 90, Interval = 1;  // metres; seconds between two searches
        bot.enemyTargetCheckInterval -= bot.World().Time().Delta();
        if (bot.enemyTargetCheckInterval >= 0) return;
        bot.enemyTargetCheckInterval = Interval;
        bot.SetEnemyTarget(FindTarget(bot, Sight));
    }
};

}  // namespace

const BotKind& GuardShooters() {
    static const GuardShooter kind;
    return kind;
}

}  // namespace Game
