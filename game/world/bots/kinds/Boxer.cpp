#include <algorithm>

#include "game/base/Pick.h"
#include "game/world/bots/kinds/BotKind.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/people/Player.h"
#include "game/world/weapons/WeaponsController.h"
#include "platform/core/Random.h"

namespace Game {
namespace {

void HideAllBelow(SceneObject& parent, std::vector<SceneObject*>& hidden) {
    for (auto child : parent.Children()) {
        child->SetActive(false);
        hidden.push_back(child);
        HideAllBelow(*child, hidden);
    }
}

/// Runs to its enemy and beats him.
class Boxer : public BotKind {
public:
    /// Most hold something in their hand.
    void Equip(PlayerAI& bot) const override {
        constexpr float Armed = 0.6f;  // of all boxers
        auto weapons = bot.weaponsController.Get();
        if (!weapons) return;
        if (weapons->weaponsParent) weapons->weaponsParent->SetActive(false);
        auto parent = weapons->meleeWeaponParent.Get();
        if (!parent) return;
        parent->SetActive(true);
        std::vector<SceneObject*> choice;
        HideAllBelow(*parent, choice);
        if (!choice.empty() && Random::Current().Unit() < Armed) Pick(choice)->SetActive(true);
    }

    void Become(PlayerAI& bot) const override {
        bot.mmaModule = bot.Find<MMAModule>();
        if (!bot.mmaModule) bot.mmaModule = bot.Owner().Add<MMAModule>();
        bot.health = bot.Find<Health>();
        bot._targetedVehicle = nullptr;  // whoever wants one doesn't fight
        auto player = Player::Instance->Get();
        if (bot.botType != PlayerAI::BotTypeEnum::Pedestrian || !player) return;
        auto most = player->healthModule ? player->healthModule->maxHealth : 100;
        if (bot.health) bot.health->UpdateHealth(most * Random::Current().Range(0.3f, 0.5f));
        constexpr float Most = 3;  // a passer-by's fist is no gun, whatever the player carries
        bot.mmaModule->defaultDmg = std::min(player->GetDmgDPS(), Most) * Player::PowerMultiplier();
    }

    void Decide(PlayerAI& bot) const override {
        constexpr float Strolls = 0.1f, Runner = 3.5f;
        if (bot._targetedVehicle) bot.Moving(RunningSpeed);
        if (!bot.enemyTarget) {
            StrollOrStand(bot, Strolls);
        } else if (bot.mmaModule && !bot.mmaModule->IsEnemyAlive()) {
            bot.ChangeAction(Action::Idle);
        } else if (bot.mmaModule && bot.mmaModule->IsEnemyVeryClose(1)) {
            bot.ChangeAction(Action::Boxing);
        } else {
            bot.ChangeAction(Action::Walking);
            auto speed = bot.maxMoveSpeed > Runner ? RunningSpeed : WalkingSpeed;
            bot.SetMovePosition(bot.enemyTarget->Position(), speed);
        }
    }

    void Begin(PlayerAI& bot, Action action) const override {
        if (bot._targetedVehicle) {
            bot.Moving(RunningSpeed);
        } else if (action == Action::Boxing) {
            if (bot.mmaModule) bot.mmaModule->ThrowPunch();
        } else if (action != Action::Running) {  // who orders it says how fast
            BotKind::Begin(bot, action);
        }
    }
    float Persistence(PlayerAI& bot) const override {
        return bot.enemyTarget ? Random::Current().Range(0.2f, 0.5f) : BotKind::Persistence(bot);
    }

    void Act(PlayerAI& bot) const override {
        if (bot.enemyTarget && bot.mmaModule) bot.mmaModule->RotateTowardsEnemy(1);
    }

    void MeetEnemy(PlayerAI& bot) const override {
        if (bot.mmaModule) {
            bot.mmaModule->ChangeModuleState(bot.enemyTarget);
            bot.mmaModule->SetEnemy(bot.enemyTarget);
        }
        if (!bot.health || bot.IsUnconscious()) return;
        bot.ChangeAction(Action::Walking);
        if (bot.enemyTarget) bot.SetMovePosition(bot.enemyTarget->Position(), WalkingSpeed);
    }
};

}  // namespace

const BotKind& Boxers() {
    static const Boxer kind;
    return kind;
}

}  // namespace Game
