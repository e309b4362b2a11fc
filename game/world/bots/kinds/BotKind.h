#pragma once

#include "game/world/bots/PlayerAI.h"

namespace Game {

/// What one kind of bot does, and others don't. One object serves all of its kind: what a bot remembers is in
/// its PlayerAI. A new kind is a source like Boxer.cpp, and a row in PlayerAI::BotTypeEnum and in
/// BotKind::Of.
class BotKind {
public:
    using Action = PlayerAI::ActionsEnum;
    static const BotKind& Of(PlayerAI::BotTypeEnum type);
    virtual ~BotKind() = default;

    virtual void Equip(PlayerAI&) const {}        ///< once, as a bot begins to live
    virtual void Become(PlayerAI&) const {}       ///< one of another kind is about to be of this one
    virtual void Decide(PlayerAI&) const {}       ///< on what to do next
    virtual void Begin(PlayerAI&, Action) const;  ///< to do it
    virtual float Persistence(PlayerAI&) const;   ///< seconds until it decides anew
    virtual void Act(PlayerAI&) const {}          ///< every frame
    virtual void MeetEnemy(PlayerAI&) const {}    ///< it has another enemy, or none any more
    virtual void ReachEnemy(PlayerAI&) const {}   ///< it has come to where it went with an enemy in mind
    virtual void Suffer(PlayerAI&) const {}       ///< it was hurt

protected:
    static constexpr float WalkingSpeed = PlayerAI::WalkingSpeed, RunningSpeed = PlayerAI::RunningSpeed;
    static void StrollOrStand(PlayerAI& bot, float strolls);  ///< share of the times in which it strolls
};

/// What those with guns share.
class Shooter : public BotKind {
protected:
    static SceneObject* FindTarget(PlayerAI& bot, float sight);  ///< metres
    static void Fight(PlayerAI& bot);  ///< shoots, when there is somebody to shoot and it can
};

// Each in the source of its name
const BotKind& Pedestrians();
const BotKind& PatrolShooters();
const BotKind& Boxers();
const BotKind& GuardShooters();

}  // namespace Game
