#include "game/demolition/DemolitionBuildingChunk.h"

#include <algorithm>
#include <cmath>

#include "game/base/Pick.h"
#include "game/demolition/DemolitionBuilding.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

namespace {

/// A slice is demolished when its GetVisualDurability() is below this. It is an absolute value, not a share
/// of maxDurability.
constexpr float Ruined = 0.1f;

}  // namespace

void DemolitionBuildingChunk::Describe(TypeBuilder<DemolitionBuildingChunk>& type) {
    using T = DemolitionBuildingChunk;
    using Part = Ref<DemolitionBuildingPart>;
    type.Field<&T::OnBuildingChunkDemolishedEvent>()
        .Method("FreeAll", &T::FreeAll)
        .Method("CheckIsDemolished", &T::CheckIsDemolished)
        .Method("Hit",
                [](T& chunk, const Part& part, float dmg) {
                    if (part) chunk.Hit(*part, nullptr, dmg);
                })
        .Method("ActivateRigidBody",
                [](T& chunk, const Part& part) {
                    if (part) chunk.ActivateRigidBody(*part);
                })
        .Method("Free", [](T& chunk, const Part& part) {
            if (part) chunk.Free(*part);
        });
}

void DemolitionBuildingChunk::InitializeChunk(float durability) {
    building = Owner().FindUpward<DemolitionBuilding>();
    demolitionParts.clear();
    for (auto part : Owner().FindAllBelow<DemolitionBuildingPart>()) demolitionParts.emplace_back(part);
    maxDurability = currentDurability = durability;
    for (auto& part : demolitionParts) {
        part->demolitionChunk = this;
        part->InitializePart();
    }
    GetVisualDurability();
}

/// Returns 0 if the slice has no parts.
float DemolitionBuildingChunk::GetVisualDurability() {
    auto standing =
        std::ranges::count_if(demolitionParts, [](auto& part) { return part && part->IsStanding(); });
    auto all = std::max<size_t>(demolitionParts.size(), 1);
    return currentVisualDurability = maxDurability * static_cast<float>(standing) / static_cast<float>(all);
}

void DemolitionBuildingChunk::Hit(DemolitionBuildingPart& demolitionPart,
                                  const DemolitionVehicleController* /*vehicle*/, float dmg) {
    currentDurability -= dmg;
    if (building) building->ShowHit(demolitionPart.Owner().Position());
    if (currentDurability <= GetVisualDurability()) ActivateRigidBody(demolitionPart);
    auto tooMuch = GetVisualDurability() - currentDurability;
    if (tooMuch > 0) FreeAround(demolitionPart, tooMuch);
    if (GetVisualDurability() < Ruined) currentDurability = currentVisualDurability = 0;
    CheckIsDemolished();
}

/// Lets the standing parts nearest to `hit` fall, the upper ones first. The number of parts that fall is
/// `durability` times the number of all parts of the slice, rounded up.
void DemolitionBuildingChunk::FreeAround(const DemolitionBuildingPart& hit, float durability) {
    struct Near {
        float distance;
        DemolitionBuildingPart* part;
        float Height() const { return part->Owner().Position().y; }
    };
    std::vector<Near> around;
    auto place = hit.Owner().Position();
    for (auto& part : demolitionParts) {
        if (part && part->IsStanding())
            around.push_back({(part->Owner().Position() - place).Length(), part.Get()});
    }
    std::ranges::stable_sort(around, {}, &Near::distance);
    auto step = 1 / static_cast<float>(demolitionParts.size());
    auto most = static_cast<size_t>(std::ceil(durability / step));
    around.resize(std::min(most, around.size()));
    std::ranges::stable_sort(around, std::greater(), &Near::Height);
    for (auto& one : around) {
        if (durability <= 0) break;
        ActivateRigidBody(*one.part);
        durability -= step;
    }
}

void DemolitionBuildingChunk::ActivateRigidBody(DemolitionBuildingPart& part) {
    part.ActivateRigidBody();
    if (std::ranges::find(listActivatedParts, &part, &WeakRef<DemolitionBuildingPart>::Get) ==
        listActivatedParts.end())
        listActivatedParts.emplace_back(&part);
    auto most = building ? building->numberActivedRigidBodies2 : 30;
    if (static_cast<int64_t>(listActivatedParts.size()) > most) {
        if (auto old = Pick(listActivatedParts).Get()) old->DisablePart();
    }
    if (building) building->PlayHit();
}

void DemolitionBuildingChunk::Free(DemolitionBuildingPart& demolitionPart) {
    ActivateRigidBody(demolitionPart);
    currentDurability = GetVisualDurability();
    CheckIsDemolished();
}

void DemolitionBuildingChunk::FreeAll() {
    if (std::exchange(isDemolished, true)) return;
    for (auto& part : std::vector(demolitionParts)) {
        if (part) ActivateRigidBody(*part);
    }
    currentDurability = GetVisualDurability();
    OnBuildingChunkDemolishedEvent.Run();
}

void DemolitionBuildingChunk::CheckIsDemolished() {
    if (!isDemolished && GetVisualDurability() < Ruined) FreeAll();
}

void DemolitionBuildingChunk::OnFrame() {
    constexpr float Pause = 5;
    if (isDemolished) return;
    interval -= World().Time().Delta();
    if (interval > 0) return;
    interval = Pause;
    CheckIsDemolished();
}

void RegisterDemolitionBuildingChunk(TypeRegistry& types) {
    AddComponent<DemolitionBuildingChunk>(types, "Game.DemolitionBuildingChunk");
}

}  // namespace Game
