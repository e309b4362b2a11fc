#pragma once

#include "game/multiplayer/ItemDrop.h"

namespace Game {

class PlaceableObject;
struct PlaceableSO;

/// What a player does to the island: he has a plot there, builds, picks up and sorts his bag. His program
/// asks, the host checks and does it for everybody.
class IslandPlayer : public Networked {
public:
    static void Describe(TypeBuilder<IslandPlayer>& type);

    static inline Static<WeakRef<IslandPlayer>> Local;  ///< this program's own
    static inline Static<std::vector<IslandPlayer*>> all;

    Ref<PlayerInventoryModule> inventory;
    int32_t slots = 24;   ///< that he has, in use and in the bag
    int32_t plot = -1;    ///< his PropertyArea, as they stand in the scene; -1: all were taken
    int32_t person = -1;  ///< whose is what he builds, see PlaceableObject::ownerId; -1: not known yet

    ItemDrop* InReach() const;  ///< that F picks up
    void PickUp();
    /// Everywhere but on the plots of others.
    bool MayBuild(const PlaceableSO& piece, const Vector3& position, const Quaternion& rotation) const;
    bool MayTakeBack(const PlaceableObject& piece) const;  ///< whoever set it, and the host
    void Move(int32_t from, int32_t to) { AskHost<&IslandPlayer::CmdMove>(from, to); }
    void Drop(int32_t slot) { AskHost<&IslandPlayer::CmdDrop>(slot); }

    void OnEnable() override { all->push_back(this); }
    void OnDisable() override { std::erase(*all, this); }
    void OnStart() override;
    void OnFrame() override;
    void OnSynchronised() override { ShowPlot(); }

private:
    void TakePlot();
    void ShowPlot() const;
    void StandOnIsland();
    bool IsAtHandsPace();
    void CmdPlace(const std::string& name, const Vector3& position, const Quaternion& rotation);
    void CmdTakeBack(const Ref<PlaceableObject>& piece);
    void RpcHold(const std::string& name);
    void CmdTake(const Ref<ItemDrop>& drop);
    void CmdMove(int32_t from, int32_t to);
    void CmdDrop(int32_t slot);
    void DropSlot(int32_t slot);
    void DropAll();
    ItemSlot* Slot(int32_t index) const;

    double busyUntil = 0;  ///< seconds, on the host: with what was asked last
};

}  // namespace Game
