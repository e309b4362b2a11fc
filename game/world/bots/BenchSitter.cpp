#include "game/world/bots/BenchSitter.h"

#include <algorithm>
#include <limits>

#include "game/base/Alarm.h"
#include "game/base/Later.h"
#include "game/base/Listed.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/bots/SpawnNPC.h"
#include "game/world/people/Player.h"
#include "platform/animation/Animator.h"
#include "platform/core/TypeSource.h"
#include "platform/models/ModelView.h"
#include "platform/scene/World.h"

namespace Game {

void BenchSitter::Describe(TypeBuilder<BenchSitter>& type) {
    type.Field<&BenchSitter::hearing>().Field<&BenchSitter::seatHeight>().Method("OnRisen",
                                                                                 &BenchSitter::OnRisen);
}

void BenchSitter::OnCreate() { Listed<BenchSitter>::Add(*this); }
void BenchSitter::OnEnable() { alarm = Alarm::OnRaisedEvent.Add(this, &BenchSitter::OnAlarm); }

void BenchSitter::OnAlarm(const Vector3& place) {
    auto animator = Find<Animator>();
    if (!animator || (place - Owner().Position()).Length() > hearing) return;
    danger = place;
    animator->Play("Rise", 0.1f);
}

void BenchSitter::OnRisen() {
    if (auto runner = GetUp()) {
        runner->FleeFrom(danger);
    } else {
        Sit();
    }
}

PlayerAI* BenchSitter::GetUp() {
    constexpr float InFront = 0.42f;  // metres from the seat to the place where he stands up
    auto& seat = Owner();
    auto runner = JoinCrowd();
    if (!runner) return nullptr;
    auto place = seat.Position() + seat.Rotation() * Vector3{0, 0, InFront} - Vector3{0, seatHeight, 0};
    auto& object = runner->Owner();
    object.SetPosition(place);
    object.SetRotation(seat.Rotation());
    object.SetActive(true);
    home = seat.Parent();
    seat.SetParent(nullptr);  // otherwise the parent's DynamicActivator would reactivate it
    seat.SetActive(false);
    ComeBack();
    return runner;
}

/// Creates an inactive pedestrian who looks like this person. He replaces one of SpawnNPC's pedestrians: one
/// that no longer exists, or else the furthest one. Returns null if SpawnNPC is inactive or has no template
/// with the same model.
PlayerAI* BenchSitter::JoinCrowd() const {
    auto own = Find<ModelView>();
    auto isAlike = [&](const Ref<SceneObject>& stock) {
        auto view = stock ? stock->Find<ModelView>() : nullptr;
        return view && own && view->model == own->model;
    };
    auto distance = [&](const auto& each) {
        constexpr auto Gone = std::numeric_limits<float>::max();
        return each ? (each->Owner().Position() - Owner().Position()).Length() : Gone;
    };
    auto spawner = SpawnNPC::Instance->Get();
    if (!spawner || !spawner->IsActive() || spawner->npcSpawned.empty()) return nullptr;
    auto stock = std::ranges::find_if(spawner->npcTemplates, isAlike);
    if (stock == spawner->npcTemplates.end()) return nullptr;
    auto copy = World().Copy(**stock, &spawner->Owner());
    copy->SetActive(false);
    auto furthest = std::ranges::max_element(spawner->npcSpawned, {}, distance);
    if (*furthest) (*furthest)->Owner().Destroy();
    *furthest = copy->Find<PlayerAI>();
    return *furthest;
}

void BenchSitter::ComeBack() {
    // He tries to come back every `Pause` seconds, until the player is at least `Unnoticed` metres away.
    constexpr float Pause = 20, Unnoticed = 90;
    AfterSeconds(*this, Pause, [](BenchSitter& self) {
        auto player = Player::Instance->Get();
        auto isNear = player && (player->Owner().Position() - self.Owner().Position()).Length() < Unnoticed;
        if (isNear) return self.ComeBack();
        self.Owner().SetParent(self.home.Get());
        self.Owner().SetActive(true);
        self.Sit();
    });
}

void BenchSitter::Sit() {
    if (auto animator = Find<Animator>()) animator->Play("Sit", 0.3f);
}

void RegisterBenchSitter(TypeRegistry& types) { AddComponent<BenchSitter>(types, "Game.BenchSitter"); }

}  // namespace Game
