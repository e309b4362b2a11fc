#include <algorithm>
#include <optional>

#include "game/base/Pick.h"
#include "game/world/bots/kinds/BotKind.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/people/Player.h"
#include "game/world/weapons/WeaponsController.h"
#include "platform/core/Random.h"
#include "platform/physics/Physics.h"

namespace Game {
namespace {

void HideAllBelow(SceneObject& parent, std::vector<SceneObject*>& hidden) {
    for (auto child : parent.Children()) {
        child->SetActive(false);
        hidden.push_back(child);
        HideAllBelow(*child, hidden);
    }
}

constexpr float Before = 1.3f;  ///< metres from its enemy at which a boxer stands

/// Finds a place beside the enemy that is at least an arm's length from everybody who stands nearer to the
/// enemy than the boxer. Empty if the boxer already stands at such a place, if he is still far away from the
/// enemy, or if there is no room.
std::optional<Vector3> FindPlace(const PlayerAI& bot) {
    // Metres. A boxer who is further than `Around` from the enemy doesn't look for a place yet.
    constexpr float Around = 2.5f, ArmsLength = 0.85f;
    // Degrees on the circle around the enemy. A place is tried at each `Step`. The boxer goes at most
    // `Stride` at a time, because the straight way to the other side would lead through the enemy.
    constexpr float Step = 15, Stride = 45;
    auto& enemy = *bot.enemyTarget;
    auto way = bot.Owner().Position() - enemy.Position();
    if (way.Length() > Around) return std::nullopt;
    std::vector<Vector3> others;
    for (auto body : Physics::Current().Within(enemy.Position(), Around, PlayerAI::People())) {
        auto& who = body->Owner();
        auto health = who.Find<Health>();
        auto place = who.Position();
        auto isNearer = (place - enemy.Position()).Length() < way.Length();
        if (&who != &bot.Owner() && &who != &enemy && isNearer && health && health->IsStanding())
            others.push_back(place);
    }
    auto isFree = [&](const Vector3& place) {
        return std::ranges::none_of(others,
                                    [&](auto& other) { return (other - place).Length() < ArmsLength; });
    };
    if (isFree(bot.Owner().Position())) return std::nullopt;
    way.y = 0;
    auto at = [&](float turn) {
        return enemy.Position() + Quaternion::AngleAxis(turn, {0, 1, 0}) * Normalized(way) * Before;
    };
    for (auto aside = Step; aside <= 180; aside += Step) {
        for (auto turn : {aside, -aside}) {
            if (isFree(at(turn))) return at(std::clamp(turn, -Stride, Stride));
        }
    }
    return std::nullopt;
}

/// A bot that runs to its enemy and beats him with its fists or a melee weapon.
class Boxer : public BotKind {
public:
    /// Gives most boxers a random melee weapon.
    void Equip(PlayerAI& bot) const override {
        constexpr float Armed = 0.6f;  // share of all boxers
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
        bot._targetedVehicle = nullptr;  // otherwise he would run to that vehicle instead of fighting
        auto player = Player::Instance->Get();
        if (bot.botType != PlayerAI::BotTypeEnum::Pedestrian || !player) return;
        auto most = player->healthModule ? player->healthModule->maxHealth : 100;
        if (bot.health) bot.health->UpdateHealth(most * Random::Current().Range(0.3f, 0.5f));
        // A punch does as much damage as the player's weapon does per second, but at most this. The
        // player's power multiplier is applied afterwards.
        constexpr float Most = 3;
        bot.mmaModule->defaultDmg = std::min(player->GetDmgDPS(), Most) * Player::PowerMultiplier();
    }

    void Decide(PlayerAI& bot) const override {
        constexpr float Strolls = 0.1f, Runner = 3.5f;
        if (bot._targetedVehicle) bot.Moving(RunningSpeed);
        if (!bot.enemyTarget) return StrollOrStand(bot, Strolls);
        auto fists = bot.mmaModule.Get();
        if (fists && !fists->IsEnemyAlive()) return bot.ChangeAction(Action::Idle);
        auto place = FindPlace(bot);
        auto isThere = fists && fists->IsEnemyVeryClose(1);
        if (fists) fists->makesRoom = isThere && place;
        if (isThere && !place) return bot.ChangeAction(Action::Boxing);
        bot.ChangeAction(Action::Walking);
        auto speed = !isThere && bot.maxMoveSpeed > Runner ? RunningSpeed : WalkingSpeed;
        auto enemy = bot.enemyTarget->Position();
        auto straight = enemy + Normalized(bot.Owner().Position() - enemy) * Before;
        bot.SetMovePosition(place.value_or(straight), speed);
    }

    void Begin(PlayerAI& bot, Action action) const override {
        if (bot._targetedVehicle) {
            bot.Moving(RunningSpeed);
        } else if (action == Action::Boxing) {
            if (bot.mmaModule) bot.mmaModule->ThrowPunch();
        } else if (action != Action::Running) {  // for Running, SetMovePosition() sets the bot's speed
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
