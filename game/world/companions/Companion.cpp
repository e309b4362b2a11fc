#include "game/world/companions/Companion.h"

#include "game/world/effects/WorldText.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/Player.h"
#include "game/world/props/Placing.h"
#include "platform/animation/Animator.h"
#include "platform/navigation/Navigator.h"

namespace Game {

void Companion::Describe(TypeBuilder<Companion>& type) {
    type.Field<&Companion::companionText>()
        .Field<&Companion::companionTextCanvas>()
        .Field<&Companion::animator>()
        .Field<&Companion::idleAnimationName>()
        .Field<&Companion::walkAnimationName>()
        .Field<&Companion::runAnimationName>()
        .Method("RpcDestroyCompanion", &Companion::RpcDestroyCompanion)
        .Method("Walk", &Companion::Walk)
        .Method("Run", &Companion::Run)
        .Method("Stop", &Companion::Stop);
}

void Companion::OnStart() {
    agent = Owner().FindBelow<Navigator>();
    if (!animator) animator = Owner().FindBelow<Animator>();
    Walk();
}

void Companion::Follow(SceneObject* whom, const std::string& name) {
    owner = whom;
    ownerName = name;
    isFollowing = whom != nullptr;
    ShowTextOn(companionText, ownerName + "'s companion");
}

void Companion::RpcDestroyCompanion() { Owner().Destroy(); }

void Companion::OnFrame() {
    constexpr float Near = 2;
    if (!owner) {
        if (isFollowing) RpcDestroyCompanion();  // the owner has left the game
        return;
    }
    auto inventory = owner->Find<PlayerInventoryModule>();
    if (inventory && !inventory->ItemIn(PlayerInventoryModule::CompanionSlot)) {
        RpcDestroyCompanion();
        return;
    }
    auto way = owner->Position() - Owner().Position();
    if (Dot(way, way) < Near * Near) {
        Stop();
    } else {
        Walk();
        if (agent) agent->GoTo(owner->Position());
    }
    if (companionTextCanvas) TurnToCamera(*companionTextCanvas);
}

bool Shows(const Component& ofCharacter) {
    auto player = ofCharacter.Find<Player>();
    return !player || player->isPlayer;
}

void Companion::Move(float speed, const std::string& animation) {
    isStopped = speed == 0;
    if (agent) agent->speed = speed;
    if (animator && animator->State() != animation) animator->Play(animation, 0.2f);
}

void Companion::Walk() { Move(4, walkAnimationName); }
void Companion::Run() { Move(6, runAnimationName); }
void Companion::Stop() { Move(0, idleAnimationName); }

void RegisterCompanion(TypeRegistry& types) { AddComponent<Companion>(types, "Game.Companion"); }

}  // namespace Game
