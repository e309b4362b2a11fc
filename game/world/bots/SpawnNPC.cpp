#include "game/world/bots/SpawnNPC.h"

#include <algorithm>

#include "game/base/Pick.h"
#include "game/base/PlaceCopy.h"
#include "game/base/RemoteParametersController.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"
#include "platform/models/ModelView.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

auto AnyOf(const auto& all) { return all.empty() ? nullptr : Pick(all).Get(); }

}  // namespace

bool SpawnNPC::IsPlayersDouble(const SceneObject& person) {
    auto player = Player::Instance->Get();
    auto own = player ? player->Find<ModelView>() : nullptr, other = person.Find<ModelView>();
    return own && other && own->model && own->model == other->model;
}

/// Returns a random template, if possible one that doesn't look like the player.
SceneObject* SpawnNPC::PickTemplate() const {
    if (npcTemplates.empty()) return nullptr;
    auto count = static_cast<int32_t>(npcTemplates.size());
    auto drawn = Random::Current().Range(0, count);
    auto at = [&](int32_t index) { return npcTemplates[static_cast<size_t>(index % count)].Get(); };
    return at(drawn) && IsPlayersDouble(*at(drawn)) ? at(drawn + 1) : at(drawn);
}

void SpawnNPC::Describe(TypeBuilder<SpawnNPC>& type) {
    type.Field<&SpawnNPC::npcTemplates>()
        .Field<&SpawnNPC::useRemoteParameters>()
        .Field<&SpawnNPC::npcAmount>()
        .Field<&SpawnNPC::activatePedestriansInDistance>();
}

void SpawnNPC::OnEnable() { StartRoutine(Begin(*this)); }

Routine SpawnNPC::Begin(SpawnNPC& self) {
    co_yield Seconds(0.5f);
    // If there are pedestrians already, the component was only disabled for a while: keep them.
    if (self.npcSpawned.empty()) {
        if (self.useRemoteParameters) self.npcAmount = RemoteParametersController::PedestriansDensity;
        self.SpawnNPCs(self.npcAmount);
    }
    self.StartRoutine(self.CheckVicinityCoro());
}

int SpawnNPC::activePedestrians() const {
    auto isAwake = [](const WeakRef<PlayerAI>& each) { return each && each->Owner().IsActive(); };
    return static_cast<int>(std::ranges::count_if(npcSpawned, isAwake));
}

void SpawnNPC::SpawnNPCs(int number) {
    for (auto& each : npcSpawned) {
        if (each) each->Owner().Destroy();
    }
    npcSpawned.clear();
    waypoints.clear();
    for (auto waypoint : Owner().FindAllBelow<AIWaypointSystem>()) waypoints.emplace_back(waypoint);
    for (int i = 0; i < number; ++i) {
        if (auto spawned = SpawneNPC(AnyOf(waypoints))) npcSpawned.emplace_back(spawned);
    }
}

PlayerAI* SpawnNPC::SpawneNPC(AIWaypointSystem* w) {
    auto original = PickTemplate();
    if (!original || !w) return nullptr;
    auto copy = CopyTo(*original, w->Owner().Position(), {}, &Owner());
    copy->SetActive(false);
    auto mind = copy->Find<PlayerAI>();
    if (mind) mind->_targetedWaypoint = w->GetNextAIWaypoint({});
    return mind;
}

PlayerAI* SpawnNPC::Replace(size_t index, AIWaypointSystem* w) {
    auto fresh = SpawneNPC(w);
    if (!fresh) return nullptr;
    if (auto& before = npcSpawned[index]) before->Owner().Destroy();
    npcSpawned[index] = fresh;
    return fresh;
}

Routine SpawnNPC::CheckVicinityCoro() { return CheckVicinity(*this); }

Routine SpawnNPC::CheckVicinity(SpawnNPC& self) {
    constexpr float Between = 0.1f;
    while (true) {
        for (size_t i = 0; i < self.npcSpawned.size(); ++i) {
            if (!self.npcSpawned[i]) continue;
            self.Look(i);
            co_yield Seconds(Between);
        }
        co_yield Seconds(Between);
        int density = RemoteParametersController::PedestriansDensity;
        if (!self.useRemoteParameters || density == self.npcAmount) continue;
        self.npcAmount = density;
        self.SpawnNPCs(density);
    }
}

void SpawnNPC::Look(size_t index) {
    auto player = Player::Instance->Get();
    if (!player) return;
    auto& pedestrian = *npcSpawned[index];
    auto health = pedestrian.Find<Health>();
    // Use the position of the ragdoll, if there is one: a pedestrian who falls moves away from his object.
    auto body = health ? health->ragdollMainRigidbody.Get() : nullptr;
    auto place = (body ? *body : pedestrian.Owner()).Position();
    npcState = (place - player->Owner().Position()).Length() < activatePedestriansInDistance;
    pedestrian.Owner().SetActive(npcState);
    if (!npcState && health && !health->IsStanding()) Replace(index, pedestrian._targetedWaypoint);
}

void RegisterSpawnNPC(TypeRegistry& types) { AddComponent<SpawnNPC>(types, "Game.SpawnNPC"); }

}  // namespace Game
