#include "game/multiplayer/IslandKeeper.h"

#include <algorithm>

#include "game/base/JSON.h"
#include "game/base/Stored.h"
#include "game/multiplayer/IslandPlayer.h"
#include "game/multiplayer/PlaceableObject.h"
#include "game/multiplayer/PropertyArea.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeSource.h"
#include "platform/network/Session.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

struct KeptDrop {
    static void Describe(TypeBuilder<KeptDrop>& type) {
        type.Field<&KeptDrop::content>().Field<&KeptDrop::position>().Field<&KeptDrop::rotation>();
    }
    ItemSlot content;
    Vector3 position, rotation;  ///< rotation in degrees
};

// Each piece has a key of its own. So when the player builds one more, only this one is written to the disk.
const StoredInt PieceCount{"IslandPieces", -1};  // -1: the island is new
StoredText PieceAt(int32_t index) { return StoredText("IslandPiece " + std::to_string(index)); }
const StoredText Drops{"IslandDrops"}, Plots{"IslandPlots"}, Bag{"IslandBag"};

/// Returns an empty list if the text is damaged.
template <class T>
std::vector<T> Read(const StoredText& text) {
    std::vector<T> list;
    RunLogged([&] { list = JSON::FromJson<T>(text.Get()); }, "A part of the stored island is damaged: ");
    return list;
}

/// False if this version of the game lacks the definition of a stored piece or item.
bool IsKnown(const void* definition, const std::string& name) {
    if (!definition) EngineLog::Warning("The stored island contains an unknown piece or item: " + name);
    return definition;
}
bool IsKnown(const ItemSlot& slot) { return IsKnown(slot.itemSO(), std::to_string(slot.item.hash)); }

}  // namespace

void IslandKeeper::OnFrame() {
    constexpr double Interval = 2;  // seconds
    auto session = Find<Session>();
    auto now = World().Time().RealTime();
    if (!session || !session->IsHost() || now < nextStoring) return;
    nextStoring = now + Interval;
    if (!std::exchange(isRestored, true)) {
        if (PieceCount >= 0) return Restore();
        PieceCount = 0;  // so that Store() begins to store a new island
    }
    Store();
}

void IslandKeeper::OnDisable() {
    auto session = Find<Session>();
    if (isRestored && session && session->IsHost()) Store();
}

/// Does nothing after a tester has cleared all stored values, so that the next start begins with a new
/// island.
void IslandKeeper::Store() const {
    if (PieceCount < 0) return;
    int32_t pieces = 0;
    std::vector<KeptDrop> drops;
    std::vector<int32_t> plots;
    for (auto object : Owner().InScene()->Roots()) {
        if (!object->IsActive()) continue;
        auto position = object->Position(), rotation = object->Rotation().ToEuler();
        if (auto piece = object->Find<PlaceableObject>())
            PieceAt(pieces++) = JSON::ToJson<BuiltPiece>(
                {{piece->placeableSOUniqueName, position, rotation, piece->ownerId}});
        if (auto drop = object->Find<ItemDrop>())
            drops.push_back({{drop->item, drop->amount}, position, rotation});
        auto player = object->Find<IslandPlayer>();
        // A piece that somebody has taken back and still holds is stored in its old place.
        if (auto taken = player ? player->Taken() : nullptr)
            PieceAt(pieces++) = JSON::ToJson<BuiltPiece>({*taken});
        if (!player || !player->inventory) continue;
        if (player == IslandPlayer::Local->Get()) {
            Bag = JSON::ToJson(player->inventory->slots);
        } else {  // a guest leaves his things here when he goes
            for (auto& slot : player->inventory->slots) drops.push_back({slot, position, rotation});
        }
    }
    std::erase_if(drops, [](auto& drop) { return drop.content.amount <= 0; });
    for (auto area : *PropertyArea::properties) plots.push_back(area->ownerId);
    PieceCount = pieces;
    Drops = JSON::ToJson(drops);
    Plots = JSON::ToJson(plots);
}

/// Replaces what stands and lies on a new island by what was stored.
void IslandKeeper::Restore() {
    for (auto object : Owner().InScene()->Roots()) {
        if (object->Find<PlaceableObject>() || object->Find<ItemDrop>()) object->DestroyNow();
    }
    for (int32_t i = 0; i < PieceCount; ++i) {
        for (auto& piece : Read<BuiltPiece>(PieceAt(i))) {
            auto& name = piece.placeableSOUniqueName;
            if (IsKnown(PlaceableSO::GetPlaceableSO(name), name)) piece.Place();
        }
    }
    for (auto& [content, position, rotation] : Read<KeptDrop>(Drops)) {
        if (IsKnown(content))
            ItemDrop::Place(content.item, content.amount, position, Quaternion::FromEuler(rotation));
    }
    auto plots = Read<int32_t>(Plots);
    auto& areas = *PropertyArea::properties;
    for (size_t i = 0; i < std::min(areas.size(), plots.size()); ++i) areas[i]->ownerId = plots[i];
    auto player = IslandPlayer::Local->Get();
    if (!player || !player->inventory) return;
    auto& slots = player->inventory->slots;
    auto bag = Read<ItemSlot>(Bag);
    for (size_t i = 0; i < std::min(slots.size(), bag.size()); ++i) {
        if (bag[i].amount > 0 && IsKnown(bag[i])) slots[i] = bag[i];
    }
}

void RegisterIslandKeeper(TypeRegistry& types) { AddComponent<IslandKeeper>(types, "Game.IslandKeeper"); }

}  // namespace Game
