#include "game/multiplayer/IslandPlayer.h"

#include <algorithm>

#include "game/base/PlaySound.h"
#include "game/multiplayer/BSystem.h"
#include "game/multiplayer/CustomNetworkManager.h"
#include "game/multiplayer/PlaceableObject.h"
#include "game/multiplayer/PropertyArea.h"
#include "game/multiplayer/TPCameraController.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"

namespace Game {
namespace {

constexpr float Reach = 2;  // metres
// On the host, where he is seen a moment late
constexpr float BelievedReach = 5, BelievedSight = 30;

/// Each slot that is in use holds a kind of its own; the bag holds all.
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
        .Method("CmdPlace", &IslandPlayer::CmdPlace, Command())
        .Method("CmdTake", &IslandPlayer::CmdTake, Command())
        .Method("CmdMove", &IslandPlayer::CmdMove, Command())
        .Method("CmdDrop", &IslandPlayer::CmdDrop, Command());
}

void IslandPlayer::OnStart() {
    if (!inventory) inventory = Find<PlayerInventoryModule>();
    if (IsHosted() && inventory) inventory->slots.resize(static_cast<size_t>(std::max(slots, 0)));
    if (IsHosted()) TakePlot();
    if (auto session = CustomNetworkManager::Instance->Get(); session && IsHosted()) {
        leaves = session->PlayerLeaves.Add([this](Client& client) {
            if (client.player.Get() == &Owner()) DropAll();
        });
    }
    if (!IsMine()) return;
    Local = this;
    ShowPlot();
    places = BSystem::OnPlaceRequestAction.Add([this] {
        auto chosen = *BSystem::currentPlaceableSO;
        if (chosen)
            AskHost<&IslandPlayer::CmdPlace>(chosen->uniqueName, *BSystem::position, *BSystem::rotation);
    });
}

/// The first that is free.
void IslandPlayer::TakePlot() {
    auto players = World().FindAll<IslandPlayer>();
    auto count = static_cast<int32_t>(PropertyArea::properties->size());
    for (plot = 0; plot < count; ++plot) {
        auto isTaken = [this](auto& other) { return other != this && other->plot == plot; };
        if (std::ranges::none_of(players, isTaken)) return;
    }
    plot = -1;
}

void IslandPlayer::ShowPlot() const {
    if (IsMine()) PropertyArea::myIndex = plot;
}

void IslandPlayer::OnFrame() {
    if (Local->Get() != this || !Input::Current().WentDown(Key::F) || TPCameraController::IsBusy()) return;
    auto drop = InReach();
    if (!drop || !inventory) return;
    PlaySound(inventory->PossibleToAdd(drop->item, drop->amount) ? "button_click" : "denied");
    AskHost<&IslandPlayer::CmdTake>(Ref(drop));
}

ItemDrop* IslandPlayer::InReach() const { return ItemDrop::Nearest(Owner().Position(), Reach); }

ItemSlot* IslandPlayer::Slot(int32_t index) const {
    auto isThere = inventory && index >= 0 && static_cast<size_t>(index) < inventory->slots.size();
    return isThere ? &inventory->slots[static_cast<size_t>(index)] : nullptr;
}

// On the host

void IslandPlayer::CmdPlace(const std::string& name, const Vector3& position, const Quaternion& rotation) {
    auto system = BSystem::Instance->Get();
    auto placeable = PlaceableSO::GetPlaceableSO(name);
    if (!system || !placeable) {
        EngineLog::Warning("A player wants to build what nobody knows.");
        return;
    }
    auto turn = Quaternion::FromEuler({0, rotation.ToEuler().y, 0});  // upright, whatever was sent
    auto isFar = (position - Owner().Position()).Length() > BelievedSight;
    if (isFar || placeable->CheckBox(position, turn, system->_placeObstacleMask)) return;
    PlaceableObject::Place(Asker() ? Asker()->number : 0, name, position, turn);
}

void IslandPlayer::CmdTake(const Ref<ItemDrop>& drop) {
    if (!drop || !inventory || drop->amount <= 0) return;  // somebody was quicker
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
        source->amount = std::max(source->amount, 0);  // of shots there may be less than none
    }
}

void IslandPlayer::CmdDrop(int32_t slot) {
    auto source = Slot(slot);
    if (!source || !source->itemSO()) return;
    auto ahead = Owner().Position() + Owner().Rotation() * Vector3{0, 0, 1};
    ItemDrop::Place(source->item, source->amount, ahead, Owner().Rotation());
    source->amount = 0;
}

/// Around him, or the island's things would go with its guests.
void IslandPlayer::DropAll() {
    auto count = inventory ? static_cast<int32_t>(inventory->slots.size()) : 0;
    for (int32_t slot = 0; slot < count; ++slot) {
        Owner().SetRotation(Quaternion::FromEuler({0, 360.0f * slot / count, 0}));
        CmdDrop(slot);
    }
}

void RegisterIslandPlayer(TypeRegistry& types) {
    AddComponent<IslandPlayer, Networked>(types, "Game.IslandPlayer");
}

}  // namespace Game
