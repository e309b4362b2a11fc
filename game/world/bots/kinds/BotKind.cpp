#include "game/world/bots/kinds/BotKind.h"

#include "platform/core/Random.h"

namespace Game {

const BotKind& BotKind::Of(PlayerAI::BotTypeEnum type) {
    switch (type) {
        case PlayerAI::BotTypeEnum::PatrolShooter:
            return PatrolShooters();
        case PlayerAI::BotTypeEnum::Boxer:
            return Boxers();
        case PlayerAI::BotTypeEnum::GuardShooter:
            return GuardShooters();
        default:
            return Pedestrians();
    }
}

void BotKind::Begin(PlayerAI& bot, Action action) const {
    if (action == Action::Idle) bot.Idle();
    if (action == Action::Walking) bot.Moving(WalkingSpeed);
    if (action == Action::Running) bot.Moving(RunningSpeed);
}

float BotKind::Persistence(PlayerAI&) const { return Random::Current().Range(3.0f, 6.0f); }

void BotKind::StrollOrStand(PlayerAI& bot, float strolls) {
    bot.ChangeAction(Random::Current().Unit() < strolls ? Action::Walking : Action::Idle);
}

}  // namespace Game
