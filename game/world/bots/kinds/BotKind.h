#pragma once

#include "game/world/bots/PlayerAI.h"

namespace Game {

/// The behaviour of a kind of bot. All bots of a kind share one object, which has no state: the state of each
/// bot is in its PlayerAI. To add a kind, write a file like Boxer.cpp, and add the kind to
/// PlayerAI::BotTypeEnum with its DescribeType(), and to BotKind::Of().
class BotKind {
public:
    using Action = PlayerAI::ActionsEnum;
    static const BotKind& Of(PlayerAI::BotTypeEnum type);
    virtual ~BotKind() = default;

    virtual void Equip(PlayerAI&) const {}   ///< called once, when the bot is initialised
    virtual void Become(PlayerAI&) const {}  ///< called before a bot of another kind changes to this kind
    virtual void Decide(PlayerAI&) const {}  ///< chooses what to do next, usually by ChangeAction()
    virtual void Begin(PlayerAI&, Action) const;  ///< called by ChangeAction() to start the action
    virtual float Persistence(PlayerAI&) const;   ///< seconds until the next Decide()
    virtual void Act(PlayerAI&) const {}          ///< called in every frame
    /// Called after enemyTarget has changed, also when it became null.
    virtual void MeetEnemy(PlayerAI&) const {}
    /// Called when a bot that has an enemy reaches its goal. Without an enemy, it goes on to the next
    /// waypoint instead.
    virtual void ReachEnemy(PlayerAI&) const {}
    virtual void Suffer(PlayerAI&) const {}  ///< called when the bot was hurt

protected:
    static constexpr float WalkingSpeed = PlayerAI::WalkingSpeed, RunningSpeed = PlayerAI::RunningSpeed;
    /// Makes the bot walk with the probability `strolls` (0 to 1), otherwise stand.
    static void StrollOrStand(PlayerAI& bot, float strolls);
};

/// Common behaviour of bots with guns.
class Shooter : public BotKind {
protected:
    static SceneObject* FindTarget(PlayerAI& bot, float sight);  ///< null: no enemy within `sight` metres
    static void Fight(PlayerAI& bot);                            ///< shoots at the bot's enemy, if it has one
};

// Each is defined in the .cpp file of its kind, for example Boxer.cpp.
const BotKind& Pedestrians();
const BotKind& PatrolShooters();
const BotKind& Boxers();
const BotKind& GuardShooters();

}  // namespace Game
