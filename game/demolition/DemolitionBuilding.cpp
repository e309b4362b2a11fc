#include "game/demolition/DemolitionBuilding.h"

#include <algorithm>
#include <cmath>

#include "game/base/FindWindow.h"
#include "game/base/PlaceCopy.h"
#include "game/base/PlaySound.h"
#include "game/base/Show.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "game/world/vehicles/VehiclesController.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Random.h"
#include "platform/core/Text.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Physics.h"
#include "platform/render/MeshView.h"
#include "platform/scene/World.h"

namespace Game {

namespace {

constexpr std::string_view Initial = "initial", Demolished = "demolished", AllTaken = "all_rubble_taken";
constexpr float NoRubble = 0.3f;  // what is less counts as nothing

float ShareOf(float part, float whole) { return whole > 0 ? part / whole : 0; }

}  // namespace

void DemolitionBuilding::Describe(TypeBuilder<DemolitionBuilding>& type) {
    using T = DemolitionBuilding;
    type.Field<&T::OnBuildingDemolishedEvent>()
        .Field<&T::OnAllRubbleTakenEvent>()
        .Field<&T::OnAllRubbleDestroyedEvent>()
        .Field<&T::IsDemolitionEnabled>()
        .Field<&T::demolitionChunks>()
        .Field<&T::foundationsPosY>()
        .Field<&T::demolishedParticles>()
        .Field<&T::totalBuildingDurability>()
        .Field<&T::totalRubbleSize>()
        .Field<&T::massOfPart>()
        .Field<&T::lastCorner>()
        .Field<&T::demolitionHighlights>()
        .Field<&T::takeRubbleHighlights>()
        .Field<&T::forceDestroyed>()
        .Field<&T::numberActivedRigidBodies2>()
        .Field<&T::dust>()
        .Field<&T::cloud>()
        .Method("EnableDemolition", &T::EnableDemolition)
        .Method("DestroyAll", &T::DestroyAll)
        .Method("CheckIsDemolished", &T::CheckIsDemolished)
        .Method("FindFloatingParts", &T::FindFloatingParts)
        .Method("ActivateParticles", &T::ActivateParticles)
        .Method("GetRubble", &T::GetRubble)
        .Method("DestroyingRubble", &T::DestroyingRubble)
        .Method("UpdateRubbleParts", &T::UpdateRubbleParts)
        .Method("ResetPrefs", &T::ResetPrefs)
        .Method("Log", &T::Log)
        .Method("ClearAllRubble", &DemolitionBuilding::ClearAllRubble);
}

StoredText DemolitionBuilding::DemolitionCurrentStep() const {
    return StoredText("DemolitionCurrentStep " + Owner().Name(), std::string(Initial));
}

void DemolitionBuilding::ResetPrefs() {
    Storage::Current().Delete(PlaceOf("DemolitionCurrentStep " + Owner().Name()));
    Storage::Current().Delete(PlaceOf("LeftRubbleSize " + Owner().Name()));
}

// Standing

void DemolitionBuilding::InitializeBuildingEditor() {
    Prepare();
    DemolitionCurrentStep() = Initial;
}

void DemolitionBuilding::Prepare() {
    demolitionParts.clear();
    foundations.clear();
    auto share = ShareOf(totalBuildingDurability, static_cast<float>(demolitionChunks.size()));
    for (auto& chunk : demolitionChunks) {
        if (!chunk) continue;
        chunk->InitializeChunk(share);
        auto& parts = chunk->demolitionParts;
        demolitionParts.insert(demolitionParts.end(), parts.begin(), parts.end());
    }
    demolitionPartsTotalAmount = static_cast<int32_t>(demolitionParts.size());
    for (auto& part : demolitionParts) {
        if (part->IsStanding() && part->Owner().LocalPosition().y < foundationsPosY)
            foundations.push_back(part);
        part->size = totalRubbleSize / static_cast<float>(demolitionPartsTotalAmount);
        part->Rigid().SetMass(massOfPart);
        part->Rigid().SetKinematic(true);
    }
    isDemolished = false;
    isPrepared = true;
    LeftRubbleSize = totalRubbleSize;
}

/// Loading zones wait for trucks, and would hear of hundreds of parts in every step.
void DemolitionBuilding::MoveParts(int layer) {
    Physics::Current().SetLayersTouch(Layers::ByName("Loading zone"), layer, false);
    for (auto& part : demolitionParts) {
        if (!part) continue;
        part->Owner().SetLayer(layer);
        if (auto collider = part->Find<Collider>()) collider->Reshape();
    }
}

void DemolitionBuilding::OnStart() {
    demolishedParticlesToActivate = demolishedParticles;
    Prepare();
    ChangeLooksTogether();
    // They came with that of the house's own zone
    MoveParts(IsDemolitionEnabled ? Layers::ByName("Demolition") : Layers::Default);
    Restore();
}

void DemolitionBuilding::Restore() {
    auto step = DemolitionCurrentStep().Get();
    if (step == AllTaken && !forceDestroyed) {
        isDemolished = true;
        RemoveParts();
        Owner().SetActive(false);
    } else if (step == Demolished || forceDestroyed) {
        DestroyAll();
        fallen = 0;  // it fell long ago
    }
}

/// It may be asked for before the house has started.
void DemolitionBuilding::EnableDemolition() {
    IsDemolitionEnabled = true;
    MoveParts(Layers::ByName("Demolition"));
}

void DemolitionBuilding::OnFrame() {
    PlayFall();
    MakeRoom();
    SetActive(takeRubbleHighlights, isDemolished && LeftRubbleSize > 0);
    SetActive(demolitionHighlights, !isDemolished && IsDemolitionEnabled);
    if (isDemolished) return;
    auto seconds = World().Time().Delta();
    auto isDue = [seconds](float& interval) {
        interval -= seconds;
        if (interval > 0) return false;
        interval = 1;
        return true;
    };
    if (isDue(interval1)) {
        FindFloatingParts();
        CheckIsDemolished();
        NormalizedDurability = CalculateNormalizedDurability();
    }
    if (isDue(interval2)) {
        NormalizedDurability = CalculateNormalizedDurability();
        ActivateParticles();
    }
}

float DemolitionBuilding::CalculateNormalizedDurability() const {
    if (isDemolished) return 0;
    if (demolitionParts.empty()) return 1;
    auto standing =
        std::ranges::count_if(demolitionParts, [](auto& part) { return part && part->IsStanding(); });
    return static_cast<float>(standing) / static_cast<float>(demolitionParts.size());
}

/// From the foundations on, through whatever of this house holds each other: a neighbour's holds nothing
/// here.
void DemolitionBuilding::FindFloatingParts() {
    if (!isFoundation()) return;
    std::vector<DemolitionBuildingPart*> supported;
    auto reach = [&](const WeakRef<DemolitionBuildingPart>& part) {
        if (part && std::exchange(part->isFloating, false)) supported.push_back(part.Get());
    };
    for (auto& part : demolitionParts) {
        if (part) part->isFloating = part->IsStanding();
    }
    for (auto& part : foundations) reach(part);
    for (size_t i = 0; i < supported.size(); ++i) {
        for (auto& part : supported[i]->neighboringParts) reach(part);
    }
    floatingParts.clear();
    for (auto& part : demolitionParts) {
        if (part && std::exchange(part->isFloating, false)) floatingParts.push_back(part);
    }
    for (auto& part : std::vector(floatingParts)) {
        if (part) part->Free();
    }
}

/// A last corner falls with the rest: behind its own heap no machine would reach it.
void DemolitionBuilding::CheckIsDemolished() {
    constexpr float Broken = 0.1f;
    auto isBroken = [](auto& chunk) { return !chunk || chunk->NormalizedDurability() <= Broken; };
    if (isDemolished) return;
    if (CalculateNormalizedDurability() < lastCorner || std::ranges::all_of(demolitionChunks, isBroken))
        Demolish();
}

/// It may be asked for before the house has started.
void DemolitionBuilding::DestroyAll() {
    if (isDemolished) return;
    if (isPrepared) {
        Demolish();
    } else if (DemolitionCurrentStep().Get() != AllTaken) {
        DemolitionCurrentStep() = Demolished;
    }
}

void DemolitionBuilding::Demolish() {
    isDemolished = true;
    for (auto& chunk : demolitionChunks) {
        if (chunk) chunk->FreeAll();
    }
    LeftRubbleSize = totalRubbleSize;
    DemolitionCurrentStep() = Demolished;
    OnBuildingDemolishedEvent.Run();
}

// What one sees of it

void DemolitionBuilding::ActivateParticles() {
    auto all = static_cast<int>(demolishedParticlesToActivate.size());
    auto count = std::clamp(static_cast<int>(std::nearbyint((1 - NormalizedDurability) * all)), 0, all);
    for (int i = 0; i < all; ++i) SetActive(demolishedParticlesToActivate[i], i < count);
}

void DemolitionBuilding::Puff(const Ref<SceneObject>& effect, const Vector3& place) {
    constexpr float Lasts = 5;
    if (effect) PlaceCopy(effect.Get(), place, effect->LocalRotation(), Lasts);
}

void DemolitionBuilding::ShowHit(const Vector3& place) { Puff(dust, place); }

/// Hundreds of stones come down together: a few sounds tell of all, the louder the more there are.
void DemolitionBuilding::PlayFall() {
    constexpr int Few = 5, Many = 20;                // parts
    constexpr double Pause = 0.25, LongPause = 0.9;  // seconds: three or four at once
    if (fallen == 0 || !fallSounds.IsDue(World().Time().RealTime(), fallen > Few ? LongPause : Pause)) return;
    auto count = static_cast<float>(std::exchange(fallen, 0));
    if (count > Few) {
        PlaySound("collapse", &Owner(), std::sqrt(std::min(count / Many, 1.0f)));
    } else {
        constexpr float Soft = 0.5f;
        PlaySound(Random::Current().Unit() < 0.3f ? "car_hit" : "default_hit", &Owner(), Soft);
    }
}

void DemolitionBuilding::Refuse(const Vector3& hit) {
    constexpr float Pause = 5;  // seconds
    if (isDemolished || !refusing.IsDue(World().Time().Time(), Pause)) return;
    ShowHit(hit);
    PlaySound("car_hit", &Owner());
    if (auto window = FindWindow<GameplayWindow>()) window->Warn("quarter_wrong_house");
}

/// From afar one mesh shows the whole house, and the parts nothing. Each by its own distance, there would be
/// a stretch with neither.
void DemolitionBuilding::ChangeLooksTogether() {
    auto own = Find<MeshView>();
    if (!own || !own->farMesh) return;
    auto whole = own->farMesh->Around().In(Owner().ToWorld());
    own->whole = whole;
    for (auto& part : demolitionParts) {
        if (auto view = part->Find<MeshView>()) view->whole = whole;
    }
}

/// What is broken looks so from everywhere.
void DemolitionBuilding::ShowNearLook() {
    if (std::exchange(isNearLookShown, true)) return;
    auto show = [](const SceneObject& object) {
        if (auto view = object.Find<MeshView>()) view->farMesh = nullptr;
    };
    show(Owner());
    for (auto& part : demolitionParts) {
        if (part) show(part->Owner());
    }
}

/// Who drives in sees what is before the machine. On foot one must see the wall that one stands before.
void DemolitionBuilding::MakeRoom() {
    constexpr float ForMachine = 3.5f, OnFoot = 1.5f;  // metres
    auto wanted = PlayerInteraction::PlayerInVehicle() ? ForMachine : OnFoot;
    if (!isNearLookShown || std::exchange(room, wanted) == wanted) return;
    for (auto& part : demolitionParts) {
        if (auto view = part ? part->Find<MeshView>() : nullptr) view->roomFor = room;
    }
}

/// A cloud for every few parts, but few at a time: more would hide the house.
void DemolitionBuilding::Loosen(DemolitionBuildingPart& part) {
    constexpr int PartsInACloud = 7, MostClouds = 9;  // in a second
    ShowNearLook();
    loose.Free(part.Rigid(), Owner().Position());
    auto now = World().Time().Time();
    if (now >= cloudsUntil) clouds = 0, cloudsUntil = now + 1;
    if (++freed % PartsInACloud || clouds == MostClouds) return;
    ++clouds;
    auto place = part.Owner().Position();
    place.y = (place.y + Owner().Position().y) / 2;  // more of it comes from below
    Puff(cloud, place);
}

/// A machine or any car: none is held by a heap.
static const Component* DrivenByPlayer() {
    auto vehicles = VehiclesController::Instance->Get();
    if (auto machine = vehicles ? vehicles->GetCurrentVehicle() : nullptr) return machine;
    auto player = PlayerInteraction::PlayerInVehicle() ? Player::Instance->Get() : nullptr;
    return player && player->playerInteraction ? player->playerInteraction->_myVehicle() : nullptr;
}

void DemolitionBuilding::OnStep() {
    if (loose.Falling() + loose.SetDown() == 0) return;
    auto vehicle = DrivenByPlayer();
    auto place = vehicle ? vehicle->Owner().Position() : Vector3();
    loose.Step(vehicle ? &place : nullptr);
}

// Rubble

float DemolitionBuilding::GetRubble(float requestedCargoSize) {
    constexpr float MostAtOnce = 0.2f;  // of all
    auto available = LeftRubbleSize - temporaryTakenRubble;
    if (!isDemolished || available <= 0) return 0;
    auto given = std::min({available, totalRubbleSize * MostAtOnce, requestedCargoSize});
    temporaryTakenRubble += given;
    UpdateRubbleParts();
    if (AllRubbleTaken()) OnAllRubbleTakenEvent.Run();
    return given;
}

void DemolitionBuilding::DestroyingRubble(float rubbleSize) {
    if (rubbleSize <= 0 || LeftRubbleSize <= 0) return;  // a truck may bring more than what was left to count
    LeftRubbleSize = std::max(LeftRubbleSize - rubbleSize, 0.0f);
    temporaryTakenRubble = std::max(temporaryTakenRubble - rubbleSize, 0.0f);
    if (LeftRubbleSize <= NoRubble) {
        DemolitionCurrentStep() = AllTaken;
        OnAllRubbleDestroyedEvent.Run();
    }
    UpdateRubbleParts();
}

void DemolitionBuilding::UpdateRubbleParts() {
    if (LeftRubbleSize <= NoRubble) return ClearAllRubble();
    auto left = ShareOf(LeftRubbleSize - temporaryTakenRubble, totalRubbleSize);
    auto keep =
        static_cast<size_t>(std::max(std::ceil(left * static_cast<float>(demolitionPartsTotalAmount)), 0.0f));
    while (demolitionParts.size() > keep) {
        if (demolitionParts.back()) demolitionParts.back()->Owner().Destroy();
        demolitionParts.pop_back();
    }
}

void DemolitionBuilding::ClearAllRubble() {
    RemoveParts();
    DemolitionCurrentStep() = AllTaken;
    OnAllRubbleTakenEvent.Run();
}

void DemolitionBuilding::RemoveParts() {
    LeftRubbleSize = 0;
    for (auto& part : std::exchange(demolitionParts, {})) {
        if (part) part->Owner().Destroy();
    }
}

/// Its rubble may still be on its way to the shredder: that counts as done, or nobody could end it any more.
void DemolitionBuilding::GiveWay() {
    RemoveParts();
    if (DemolitionCurrentStep().Get() == Demolished) DemolitionCurrentStep() = AllTaken;
    Owner().SetActive(false);
}

// What others ask

float DemolitionBuilding::GetMissionProgress(std::string_view missionType) const {
    auto isRubble = missionType == "transport_rubble";
    if (!isRubble && missionType != "demolition" && missionType != "bulldozer") return 0;
    if (isPrepared && isRubble) return 1 - ShareOf(LeftRubbleSize, totalRubbleSize);
    if (isPrepared) return 1 - (NormalizedDurability = CalculateNormalizedDurability());
    auto step = DemolitionCurrentStep().Get();  // it hasn't started yet
    return step == AllTaken || (step == Demolished && !isRubble);
}

/// What machines reach goes first: the rest comes down with it.
std::optional<Vector3> DemolitionBuilding::NearestLeft(const Vector3& from) const {
    constexpr float Reach = 2.5f, OutOfReach = 1000;  // metres
    std::optional<Vector3> nearest;
    auto least = 2 * OutOfReach;
    for (auto& part : demolitionParts) {
        if (!part || !part->IsStanding()) continue;
        auto place = part->Owner().Position();
        auto isHigh = place.y > Owner().Position().y + Reach;
        auto away = (place - from).Length() + (isHigh ? OutOfReach : 0);
        if (away >= least) continue;
        least = away;
        nearest = place;
    }
    return nearest;
}

void DemolitionBuilding::Log() const {
    EngineLog::Error(
        Format("Building {0} - isDemolished: {1}, LeftRubbleSize: {2}, DemolitionCurrentStep: {3}, "
               "demolitionParts count: {4}, foundations count: {5}, floatingParts count: {6}",
               Owner().Name(), isDemolished, LeftRubbleSize, DemolitionCurrentStep().Get(),
               demolitionParts.size(), foundations.size(), floatingParts.size()));
    EngineLog::Error(DemolitionCurrentStep().Get());
}

void RegisterDemolitionBuilding(TypeRegistry& types) {
    AddComponent<DemolitionBuilding>(types, "Game.DemolitionBuilding");
}

}  // namespace Game
