#include "game/multiplayer/IslandPlayer.h"

#include <algorithm>
#include <utility>

#include "game/base/LayerMasks.h"
#include "game/base/PlaySound.h"
#include "game/multiplayer/BSystem.h"
#include "game/multiplayer/CustomNetworkManager.h"
#include "game/multiplayer/DoorManager.h"
#include "game/multiplayer/PlaceableObject.h"
#include "game/multiplayer/PropertyArea.h"
#include "game/multiplayer/TPCameraController.h"
#include "game/multiplayer/UIPlayerInventory.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/physics/Walker.h"
#include "platform/scene/World.h"
#include "platform/sounds/SoundSource.h"

namespace Game {
namespace {

constexpr float Reach = 2;  // metres within which the player can pick up an item
// Metres; the host's limits for picking up items, and for building and taking back pieces. They are larger
// than those in the player's program, because the host gets the positions of players a moment late.
constexpr float BelievedReach = 5, BelievedSight = 30;

/// The ground that a piece covers, as a very high box: building above another player's plot isn't
/// allowed, either.
Extent GroundOf(const PlaceableSO& piece, const Vector3& position, const Quaternion& rotation) {
    // Metres. A piece may reach into another player's plot by `Shared`. `High` is half the box's height.
    constexpr float Shared = 0.2f, High = 1000;
    auto half = piece.GetSize() * 0.5f;
    auto along = rotation * Vector3{half.x, 0, 0}, across = rotation * Vector3{0, 0, half.z};
    Vector3 reach{std::abs(along.x) + std::abs(across.x) - Shared, High,
                  std::abs(along.z) + std::abs(across.z) - Shared};
    return {position - reach, position + reach};
}

/// True if there is a piece on the plot whose PlaceableObject::ownerId fulfils the condition.
template <class Condition>
bool HasPieceOf(const PropertyArea& area, Condition isOwner) {
    return std::ranges::any_of(*PlaceableObject::all, [&](auto piece) {
        auto& object = piece->Owner();
        return piece->placeableSO && isOwner(piece->ownerId) &&
               area.Overlaps(GroundOf(*piece->placeableSO, object.Position(), object.Rotation()));
    });
}

/// Number of other pieces' colliders in the place from which a piece was taken. Some may have been there
/// before, for example those of a bench in an open front. The leaf of a door doesn't count: it is only solid
/// while the door is closed.
size_t CountObstacles(const BuiltPiece& taken) {
    auto piece = PlaceableSO::GetPlaceableSO(taken.placeableSOUniqueName);
    if (!piece) return 0;
    auto built = MaskOf("Placeable") | MaskOf("PlaceableFloor");
    auto found = piece->Obstacles(taken.position, Quaternion::FromEuler(taken.rotation), built);
    std::erase_if(found, [](Collider* solid) {
        auto door = solid->Owner().FindUpward<DoorManager>();
        return door && door->door.Get() == &solid->Owner();
    });
    return found.size();
}

/// Whether an item may be put into a slot. The first slots hold what the player uses: each of them takes only
/// one kind of item, for example ammunition. The slots of the bag take all kinds.
bool Fits(int32_t slot, const ItemSlot& what) {
    auto item = what.itemSO();
    if (!item || slot >= static_cast<int32_t>(Inventory::FirstOfBag)) return true;
    switch (slot) {
        case Inventory::AmmoSlot:
            return dynamic_cast<const AmmoItemSO*>(item);
        case Inventory::OutfitSlot:
            return dynamic_cast<const OutfitItemSO*>(item);
        case Inventory::CompanionSlot:
            return dynamic_cast<const CompanionItemSO*>(item);
        default:
            return dynamic_cast<const UseableItemSO*>(item);
    }
}

}  // namespace

void IslandPlayer::Describe(TypeBuilder<IslandPlayer>& type) {
    type.Field<&IslandPlayer::inventory>()
        .Field<&IslandPlayer::slots>()
        .Field<&IslandPlayer::plot>(Synchronised())
        .Field<&IslandPlayer::person>(Synchronised())
        .Method("CmdPlace", &IslandPlayer::CmdPlace, Command())
        .Method("CmdTakeBack", &IslandPlayer::CmdTakeBack, Command())
        .Method("CmdPutBack", &IslandPlayer::CmdPutBack, Command())
        .Method("CmdGiveUp", &IslandPlayer::CmdGiveUp, Command())
        .Method("RpcHold", &IslandPlayer::RpcHold, ClientCall())
        .Method("CmdTake", &IslandPlayer::CmdTake, Command())
        .Method("CmdMove", &IslandPlayer::CmdMove, Command())
        .Method("CmdDrop", &IslandPlayer::CmdDrop, Command());
}

void IslandPlayer::OnStart() {
    PassThroughOthers();
    if (!inventory) inventory = Find<PlayerInventoryModule>();
    if (IsHosted() && inventory) inventory->slots.resize(static_cast<size_t>(std::max(slots, 0)));
    if (auto session = CustomNetworkManager::Instance->Get(); session && IsHosted()) {
        for (auto& client : session->Clients()) {
            if (client->player.Get() == &Owner()) person = client->account;
        }
        session->PlayerLeaves.Add(this, [this](Client& client) {
            if (client.player.Get() != &Owner()) return;
            DropAll();
            CmdPutBack();  // otherwise, a piece in his hand would be lost
        });
    }
    if (IsHosted()) TakePlot();
    if (!IsMine()) return;
    Local = this;
    Owner().Add<Ears>();
    ShowPlot();
    BSystem::OnPlaceRequestAction.Add(this, [this] {
        auto chosen = *BSystem::currentPlaceableSO;
        if (chosen)
            CallHost<&IslandPlayer::CmdPlace>(chosen->uniqueName, *BSystem::position, *BSystem::rotation);
    });
    UIDragAndDrop::OnDragAndDropAction.Add(this, &IslandPlayer::Move);
    UIDragAndDrop::OnDragAndClearAction.Add(this, &IslandPlayer::Drop);
    BSystem::OnEditRequestAction.Add(this, [this] {
        auto piece = BSystem::_editTarget->Get();
        if (piece && MayTakeBack(*piece)) CallHost<&IslandPlayer::CmdTakeBack>(Ref(piece), *BSystem::request);
    });
}

/// Lets players walk through each other. Otherwise, somebody who stands in a doorway would shut the others
/// in.
void IslandPlayer::PassThroughOthers() {
    auto own = Find<Walker>();
    for (auto other : *all) {
        auto theirs = other->Find<Walker>();
        if (other != this && own && theirs) Physics::Current().Ignore(*own, *theirs);
    }
}

/// Gives the player his last plot, or else one that nobody has had yet, or else one on which its last owner
/// has built nothing. Who has built on his plot finds it free when he comes back.
void IslandPlayer::TakePlot() {
    auto& areas = *PropertyArea::properties;
    // The player may be there twice: after a lost connection, his former object stays for some seconds.
    auto isTaken = [this](int32_t index) {
        return std::ranges::any_of(
            *all, [&](auto other) { return other->person != person && other->plot == index; });
    };
    auto isBuilt = [](const PropertyArea& area) {
        return HasPieceOf(area, [&](int32_t owner) { return owner == area.ownerId; });
    };
    auto claim = [&](int32_t index) {
        auto& area = *areas[static_cast<size_t>(index)];
        return area.ownerId == person ? 3 : area.ownerId == 0 ? 2 : isBuilt(area) ? 0 : 1;
    };
    plot = -1;
    auto best = 0;
    for (int32_t index = 0; index < static_cast<int32_t>(areas.size()); ++index) {
        if (isTaken(index) || claim(index) <= best) continue;
        plot = index;
        best = claim(index);
    }
    if (plot >= 0) areas[static_cast<size_t>(plot)]->ownerId = person;
}

void IslandPlayer::ShowPlot() const {
    if (IsMine()) PropertyArea::myIndex = plot;
}

bool IslandPlayer::MayBuild(const PlaceableSO& piece, const Vector3& position,
                            const Quaternion& rotation) const {
    auto ground = GroundOf(piece, position, rotation);
    auto isAbsent = [](int32_t owner) {
        return std::ranges::find(*all, owner, &IslandPlayer::person) == all->end();
    };
    auto isOwn = [this](int32_t owner) { return owner == person; };
    auto& areas = *PropertyArea::properties;
    for (int32_t index = 0; index < static_cast<int32_t>(areas.size()); ++index) {
        auto& area = *areas[static_cast<size_t>(index)];
        if (index == plot || !area.Overlaps(ground)) continue;
        auto isTaken = std::ranges::find(*all, index, &IslandPlayer::plot) != all->end();
        if (isTaken || (HasPieceOf(area, isAbsent) && !HasPieceOf(area, isOwn))) return false;
    }
    return true;
}

bool IslandPlayer::MayTakeBack(const PlaceableObject& piece) const {
    return person == 0 || piece.ownerId == person;
}

/// Puts the player on top of whatever is at his position. If nothing is there, he returns to the session's
/// first start place.
void IslandPlayer::StandOnIsland() {
    constexpr float High = 200;  // metres; the height from which a ray looks for the ground
    auto session = World().FindAny<Session>();
    auto system = BSystem::Instance->Get();
    if (!session || !system) return;
    auto starts = session->startPlaces ? session->startPlaces->Children() : std::span<SceneObject* const>();
    auto& start = starts.empty() ? session->Owner() : *starts.front();
    for (auto& place : {Owner().Position(), start.Position()}) {
        Ray down{{place.x, High, place.z}, {0, -1, 0}, 2 * High};
        if (auto ground = Physics::Current().Cast(down, system->_defaultMask))
            return Owner().SetPosition(ground->point);
    }
}

void IslandPlayer::OnFrame() {
    constexpr float Lowest = -6;  // metres; a player below this has fallen through the bottom of the sea
    if (Local->Get() == this && Owner().Position().y < Lowest) StandOnIsland();
    if (Local->Get() == this && Input::Current().WentDown(Key::F) && !TPCameraController::IsBusy()) PickUp();
}

void IslandPlayer::PickUp() {
    auto drop = InReach();
    if (!drop || !inventory) return;
    PlaySound(inventory->PossibleToAdd(drop->item, drop->amount) ? "button_click" : "denied");
    CallHost<&IslandPlayer::CmdTake>(Ref(drop));
}

ItemDrop* IslandPlayer::InReach() const { return ItemDrop::Nearest(Owner().Position(), Reach); }

ItemSlot* IslandPlayer::Slot(int32_t index) const {
    auto isThere = inventory && index >= 0 && static_cast<size_t>(index) < inventory->slots.size();
    return isThere ? &inventory->slots[static_cast<size_t>(index)] : nullptr;
}

// The host runs the following functions, except RpcHold().

/// False if a client's commands follow each other faster than a player could press keys. The callers ignore
/// such commands, because they would keep the host busy. A few may arrive together, as happens in a bad
/// network.
bool IslandPlayer::IsAtHandsPace() {
    // Seconds. On average, one command is allowed per `Deed`. After a pause, as many may arrive together as
    // are otherwise allowed during `AtOnce`.
    constexpr double Deed = 0.2, AtOnce = 1;
    if (!Caller()) return true;
    auto now = World().Time().RealTime();
    if (busyUntil > now + AtOnce) return false;
    busyUntil = std::max(busyUntil, now) + Deed;
    return true;
}

void IslandPlayer::CmdPlace(const std::string& name, const Vector3& position, const Quaternion& rotation) {
    if (!IsAtHandsPace()) return;
    auto system = BSystem::Instance->Get();
    auto placeable = PlaceableSO::GetPlaceableSO(name);
    if (!system || !placeable) {
        EngineLog::Warning("A player wants to build what nobody knows.");
        return;
    }
    auto turn = Quaternion::FromEuler({0, rotation.ToEuler().y, 0});  // upright, whatever the client has sent
    auto isFar = (position - Owner().Position()).Length() > BelievedSight;
    if (isFar || !MayBuild(*placeable, position, turn) || placeable->HitsSomebody(position, turn) ||
        placeable->CheckBox(position, turn, system->_placeObstacleMask))
        return;
    PlaceableObject::Place(person, name, position, turn);
    taken = {};
}

void IslandPlayer::CmdTakeBack(const Ref<PlaceableObject>& piece, int32_t request) {
    // If he asks for a second piece before RpcHold() arrives, put the first one back, even if he can't have
    // the second one: he no longer expects the first.
    if (request != takenRequest) CmdPutBack();
    if (!IsAtHandsPace() || !piece || !piece->IsActive() || !MayTakeBack(*piece)) return;
    if ((piece->Owner().Position() - Owner().Position()).Length() > BelievedSight) return;
    auto& object = piece->Owner();
    taken = {piece->placeableSOUniqueName, object.Position(), object.Rotation().ToEuler(), piece->ownerId};
    // Deactivate it first: Destroy() waits for the end of the frame, and until then another command could
    // take the same piece back again.
    object.SetActive(false);
    object.Destroy();
    takenObstacles = CountObstacles(taken);
    takenRequest = request;
    CallClients<&IslandPlayer::RpcHold>(request);
}

const BuiltPiece* IslandPlayer::Taken() const {
    auto isKnown = PlaceableSO::GetPlaceableSO(taken.placeableSOUniqueName);
    return isKnown && CountObstacles(taken) <= takenObstacles ? &taken : nullptr;
}

/// Builds the `taken` piece again in its old place and for its old owner, unless something else has been
/// built there. Doesn't ask MayBuild(), because the piece stood there before. People who stand there are
/// pushed aside.
void IslandPlayer::CmdPutBack() {
    if (auto old = Taken()) old->Place();
    taken = {};
}

void IslandPlayer::CmdGiveUp() { taken = {}; }

void IslandPlayer::RpcHold(int32_t request) {
    if (IsMine()) BSystem::Hold(request);
}

void IslandPlayer::CmdTake(const Ref<ItemDrop>& drop) {
    // If the amount is 0, another player was quicker.
    if (!IsAtHandsPace() || !drop || !inventory || drop->amount <= 0) return;
    if ((drop->Owner().Position() - Owner().Position()).Length() > BelievedReach) return;
    drop->OnClientInteract(*inventory);
    if (drop->amount == 0) drop->Owner().Destroy();
}

void IslandPlayer::CmdMove(int32_t from, int32_t to) {
    auto source = Slot(from), target = Slot(to);
    if (!source || !target || source == target || source->amount <= 0) return;
    if (!Fits(to, *source) || !Fits(from, *target)) return;
    if (target->amount > 0 && target->item == source->item) {
        source->DecreaseBy(target->IncreaseBy(source->amount));
    } else {
        std::swap(*source, *target);
        // Shooting can make the amount of ammunition negative, but Inventory::Add() only fills slots with 0.
        source->amount = std::max(source->amount, 0);
    }
}

void IslandPlayer::CmdDrop(int32_t slot) {
    if (IsAtHandsPace()) DropSlot(slot);
}

void IslandPlayer::DropSlot(int32_t slot) {
    auto source = Slot(slot);
    if (!source || !source->itemSO()) return;
    auto ahead = Owner().Position() + Owner().Rotation() * Vector3{0, 0, 1};
    ItemDrop::Place(source->item, source->amount, ahead, Owner().Rotation());
    source->amount = 0;
}

/// Drops everything that the player carries, in a circle around him. Called when he leaves, because his
/// things would be lost with him.
void IslandPlayer::DropAll() {
    auto count = inventory ? static_cast<int32_t>(inventory->slots.size()) : 0;
    for (int32_t slot = 0; slot < count; ++slot) {
        Owner().SetRotation(Quaternion::FromEuler({0, 360.0f * slot / count, 0}));
        DropSlot(slot);
    }
}

void RegisterIslandPlayer(TypeRegistry& types) {
    AddComponent<IslandPlayer, Networked>(types, "Game.IslandPlayer");
}

}  // namespace Game
