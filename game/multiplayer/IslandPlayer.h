#pragma once

#include "game/multiplayer/ItemDrop.h"

namespace Game {

/// What a player does to the island: he has a plot there, builds, picks up and sorts his bag. His program
/// asks, the host checks and does it for everybody.
class IslandPlayer : public Networked {
public:
    static void Describe(TypeBuilder<IslandPlayer>& type);

    static inline Static<WeakRef<IslandPlayer>> Local;  ///< this program's own

    Ref<PlayerInventoryModule> inventory;
    int32_t slots = 24;  ///< that he has, in use and in the bag
    int32_t plot = -1;   ///< his PropertyArea, as they stand in the scene; -1: all were taken

    ItemDrop* InReach() const;  ///< that F picks up
    void Move(int32_t from, int32_t to) { AskHost<&IslandPlayer::CmdMove>(from, to); }
    void Drop(int32_t slot) { AskHost<&IslandPlayer::CmdDrop>(slot); }

    void OnStart() override;
    void OnFrame() override;
    void OnSynchronised() override { ShowPlot(); }

private:
    void TakePlot();
    void ShowPlot() const;
    void CmdPlace(const std::string& name, const Vector3& position, const Quaternion& rotation);
    void CmdTake(const Ref<ItemDrop>& drop);
    void CmdMove(int32_t from, int32_t to);
    void CmdDrop(int32_t slot);
    void DropAll();
    ItemSlot* Slot(int32_t index) const;

    ScopedConnection places, leaves;
};

}  // namespace Game
