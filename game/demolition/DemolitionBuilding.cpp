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
constexpr float NoRubble = 0.3f;  // up to this amount, the rest of the rubble disappears by itself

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
    Storage::Current().Delete(StoredName("DemolitionCurrentStep " + Owner().Name()));
    Storage::Current().Delete(StoredName("LeftRubbleSize " + Owner().Name()));
}

// Preparing and demolishing the house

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

/// Puts all parts on a layer that loading zones ignore. These zones only wait for trucks: without this,
/// they would be notified of hundreds of parts in every step.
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
    // Needed even if the layer stays the same: it also makes loading zones ignore the parts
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
        fallen = 0;  // no sound: the house fell before the scene was loaded
    }
}

/// May be called before OnStart(), which then moves the parts to the right layer.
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

/// Lets standing parts fall that have lost their connection to the foundations. The search begins at the
/// foundations, and goes from each part to the neighbours that it supports, but not through other houses.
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

/// The house is demolished when all slices are broken, or when only a last corner stands: machines couldn't
/// reach it behind the rubble.
void DemolitionBuilding::CheckIsDemolished() {
    constexpr float Broken = 0.1f;
    auto isBroken = [](auto& chunk) { return !chunk || chunk->NormalizedDurability() <= Broken; };
    if (isDemolished) return;
    if (CalculateNormalizedDurability() < lastCorner || std::ranges::all_of(demolitionChunks, isBroken))
        Demolish();
}

/// May be called before OnStart(): then it only stores the step, and OnStart() demolishes the house.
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

// Looks and sounds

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

/// Hundreds of parts may fall together. One sound stands for several of them, and is louder for more.
void DemolitionBuilding::PlayFall() {
    // Up to Few parts sound like a single hit. More sound like a collapse, at full volume from Many on.
    constexpr int Few = 5, Many = 20;
    // Seconds between sounds. The sounds last longer than this, so that three or four overlap.
    constexpr double Pause = 0.25, LongPause = 0.9;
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
    constexpr float Pause = 5;  // seconds between two warnings
    if (isDemolished || !refusing.IsDue(World().Time().Time(), Pause)) return;
    ShowHit(hit);
    PlaySound("car_hit", &Owner());
    if (auto window = FindWindow<GameplayWindow>()) window->Warn("quarter_wrong_house");
}

/// From far away, one simple mesh shows the whole house, and the parts are hidden. The mesh and the parts
/// all measure the distance to the whole house, so that they change at the same moment. Otherwise there
/// would be distances at which neither is shown.
void DemolitionBuilding::ChangeLooksTogether() {
    auto own = Find<MeshView>();
    if (!own || !own->farMesh) return;
    auto whole = own->farMesh->Around().Transformed(Owner().ToWorld());
    own->wholeBounds = whole;
    for (auto& part : demolitionParts) {
        if (auto view = part->Find<MeshView>()) view->wholeBounds = whole;
    }
}

/// Shows the single parts from any distance: the simple mesh for far away shows an undamaged house.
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

/// Hides parts close to the camera. In a vehicle, the player must see what is in front of it. On foot, less
/// is hidden, because he must see the wall in front of him.
void DemolitionBuilding::MakeRoom() {
    constexpr float ForMachine = 3.5f, OnFoot = 1.5f;  // metres from the camera within which parts are hidden
    auto wanted = PlayerInteraction::PlayerInVehicle() ? ForMachine : OnFoot;
    if (!isNearLookShown || std::exchange(hiddenWithin, wanted) == wanted) return;
    for (auto& part : demolitionParts) {
        if (auto view = part ? part->Find<MeshView>() : nullptr) view->hiddenWithin = hiddenWithin;
    }
}

/// Lets the part fall. Adds a cloud of dust for every few parts, up to a limit: more would hide the house.
void DemolitionBuilding::Loosen(DemolitionBuildingPart& part) {
    // A cloud is added for every `PartsInACloud` parts, but at most `MostClouds` clouds per second.
    constexpr int PartsInACloud = 7, MostClouds = 9;
    ShowNearLook();
    loose.Free(part.Rigid(), Owner().Position());
    auto now = World().Time().Time();
    if (now >= cloudsUntil) cloudsThisSecond = 0, cloudsUntil = now + 1;
    if (++loosenedParts % PartsInACloud || cloudsThisSecond == MostClouds) return;
    ++cloudsThisSecond;
    auto place = part.Owner().Position();
    place.y = (place.y + Owner().Position().y) / 2;  // between the part and the ground, where most dust is
    Puff(cloud, place);
}

/// The demolition machine or any other vehicle that the player drives, or null.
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
    constexpr float MostAtOnce = 0.2f;  // share of all rubble
    auto available = LeftRubbleSize - temporaryTakenRubble;
    if (!isDemolished || available <= 0) return 0;
    auto given = std::min({available, totalRubbleSize * MostAtOnce, requestedCargoSize});
    temporaryTakenRubble += given;
    UpdateRubbleParts();
    if (AllRubbleTaken()) OnAllRubbleTakenEvent.Run();
    return given;
}

void DemolitionBuilding::DestroyingRubble(float rubbleSize) {
    // Trucks may still bring rubble to the shredder after the rest has disappeared from the plot.
    if (rubbleSize <= 0 || LeftRubbleSize <= 0) return;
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

/// Stores that all rubble was taken, even if a truck still carries some to the shredder. Later, nothing would
/// store it: DestroyingRubble() does nothing for a house that was removed.
void DemolitionBuilding::GiveWay() {
    RemoveParts();
    if (DemolitionCurrentStep().Get() == Demolished) DemolitionCurrentStep() = AllTaken;
    Owner().SetActive(false);
}

// Progress of missions

float DemolitionBuilding::GetMissionProgress(std::string_view missionType) const {
    auto isRubble = missionType == "transport_rubble";
    if (!isRubble && missionType != "demolition" && missionType != "bulldozer") return 0;
    if (isPrepared && isRubble) return 1 - ShareOf(LeftRubbleSize, totalRubbleSize);
    if (isPrepared) return 1 - (NormalizedDurability = CalculateNormalizedDurability());
    auto step = DemolitionCurrentStep().Get();  // before OnStart(), only the stored step is known
    return step == AllTaken || (step == Demolished && !isRubble);
}

/// The nearest standing part that machines can reach. Higher parts come last, because they fall when the
/// parts below them fall.
std::optional<Vector3> DemolitionBuilding::NearestLeft(const Vector3& from) const {
    // Metres. Parts that are more than `Reach` above the ground come last: `OutOfReach` is added to their
    // distance.
    constexpr float Reach = 2.5f, OutOfReach = 1000;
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
