#include "game/world/loot/DroppedRubin.h"

#include "game/base/PlaySound.h"
#include "game/money/Balances.h"
#include "game/world/people/Player.h"
#include "platform/animation/Tween.h"
#include "platform/physics/Body.h"
#include "platform/scene/World.h"

namespace Game {

void DroppedRubin::Describe(TypeBuilder<DroppedRubin>& type) {
    type.Field<&DroppedRubin::rubinAmount>().Method("TakeAnimation", &DroppedRubin::TakeAnimation);
}

void DroppedRubin::OnFrame() {
    constexpr float Reach = 4;
    checkInterval -= World().Time().Delta();
    auto player = Player::Instance->Get();
    if (checkInterval >= 0 || collected || !player) return;
    checkInterval = 0.5f;
    if ((player->Owner().Position() - Owner().Position()).Length() >= Reach) return;
    collected = true;
    TakeAnimation();
}

void DroppedRubin::TakeAnimation() {
    constexpr float Flight = 0.6f, Chest = 1;
    auto player = Player::Instance->Get();
    if (!player) return;
    if (auto collider = Find<Collider>()) collider->SetEnabled(false);
    if (auto body = Find<Body>()) body->SetKinematic(true);
    auto from = Owner().Position();
    auto way = player->Owner().Position() + Vector3{0, Chest, 0} - from;
    StartRoutine(RunTween(
        {.seconds = Flight}, [this, from, way](float share) { Owner().SetPosition(from + way * share); },
        [this] { Take(); }));
}

void DroppedRubin::Take() {
    constexpr float Remembered = 10;  // seconds for which the taken object stays in the scene, hidden
    collected = true;
    Owner().SetActive(false);
    Owner().DestroyAfter(Remembered);
    Balances::AddRedDiamonds(rubinAmount);
    PlaySound("take_diamond");
}

void RegisterDroppedRubin(TypeRegistry& types) { AddComponent<DroppedRubin>(types, "Game.DroppedRubin"); }

}  // namespace Game
