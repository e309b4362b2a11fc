#include "game/world/loot/DroppedMoney.h"

#include <algorithm>

#include "game/base/PlaySound.h"
#include "game/base/Rounding.h"
#include "game/money/Balances.h"
#include "game/world/people/Player.h"
#include "platform/core/Clock.h"
#include "platform/physics/Body.h"
#include "platform/physics/Collider.h"

namespace Game {
namespace {

// Metres from the player: within `Reach` the money flies to him, within `Touch` he takes it.
constexpr float Reach = 4, Touch = 1;
constexpr float Remembered = 10;  // seconds for which the taken object stays in the scene, hidden

}  // namespace

void DroppedMoney::Describe(TypeBuilder<DroppedMoney>& type) {
    type.Field<&DroppedMoney::OnTakeEvent>().Field<&DroppedMoney::moneyAmount>();
}

void DroppedMoney::OnStart() {
    moneyAmount = WholePart(RoundTo(static_cast<float>(moneyAmount) * Player::EarningsMultiplier(), 1));
}

void DroppedMoney::OnFrame() {
    auto delta = Clock::Current().Delta();
    checkInterval -= delta;
    auto player = Player::Instance->Get();
    if (checkInterval >= 0 || collected || !player) return;
    checkInterval = 0.5f;
    auto target = player->Owner().Position() + Vector3{0, 1, 0};
    // The money moves as far as the player did. Otherwise it would trail behind a fast car for whole streets.
    if (flownTo) Owner().SetPosition(Owner().Position() + target - *flownTo);
    flownTo.reset();
    auto way = target - Owner().Position();
    if (way.Length() >= Reach) return;
    flownTo = target;
    ComeLoose();
    checkInterval = -1;
    Owner().SetPosition(Owner().Position() + way * std::clamp(delta * 7, 0.0f, 1.0f));
    if ((target - Owner().Position()).Length() >= Touch) return;
    collected = true;
    Take();
    OnTakeEvent.Run();
}

/// Checks in the next frame whether the player is near. At the next regular check, up to half a second later,
/// his car could have pushed the money away or be gone.
void DroppedMoney::OnHit(const Hit&) { checkInterval = 0; }

void DroppedMoney::ComeLoose() {
    if (auto collider = Find<Collider>()) collider->SetEnabled(false);
    if (auto body = Find<Body>()) {
        body->isSmooth = body->isFast = false;
        body->SetKinematic(true);
    }
}

void DroppedMoney::Take() {
    Balances::AddMoney(moneyAmount);
    PlaySound("take_money");
    Owner().SetActive(false);
    Owner().DestroyAfter(Remembered);
}

void RegisterDroppedMoney(TypeRegistry& types) { AddComponent<DroppedMoney>(types, "Game.DroppedMoney"); }

}  // namespace Game
