#pragma once

#include "game/multiplayer/ItemDrop.h"
#include "game/multiplayer/PlaceableObject.h"

namespace Game {

/// A player on the island: he has a plot, builds, picks things up and sorts his bag. His program sends
/// commands to the host, which checks them and carries them out for everybody.
class IslandPlayer : public Networked {
public:
    static void Describe(TypeBuilder<IslandPlayer>& type);

    static inline Static<WeakRef<IslandPlayer>> Local;  ///< the player of this program
    static inline Static<std::vector<IslandPlayer*>> all;

    Ref<PlayerInventoryModule> inventory;
    int32_t slots = 24;   ///< number of his inventory slots, the bag included
    int32_t plot = -1;    ///< index in PropertyArea::properties; -1: none was free
    int32_t person = -1;  ///< his Client::account, stored in the pieces he builds; -1: not known yet

    ItemDrop* InReach() const;  ///< what the key F picks up, or null
    void PickUp();
    /// Everybody may build everywhere, except on the plots of other players. On a free plot with pieces of
    /// somebody who is absent, only those may build who have a piece there, too.
    bool MayBuild(const PlaceableSO& piece, const Vector3& position, const Quaternion& rotation) const;
    bool MayTakeBack(const PlaceableObject& piece) const;      ///< true for its builder and the host's player
    void PutBack() { CallHost<&IslandPlayer::CmdPutBack>(); }  ///< puts what he took back in its old place
    void GiveUp() { CallHost<&IslandPlayer::CmdGiveUp>(); }    ///< loses the piece that he took back last
    /// The piece that he has taken back and not placed again; null if there is none, or if something else
    /// stands in its old place now. Only the host knows it.
    const BuiltPiece* Taken() const;
    void Move(int32_t from, int32_t to) { CallHost<&IslandPlayer::CmdMove>(from, to); }
    void Drop(int32_t slot) { CallHost<&IslandPlayer::CmdDrop>(slot); }

    void OnEnable() override { all->push_back(this); }
    void OnDisable() override { std::erase(*all, this); }
    void OnStart() override;
    void OnFrame() override;
    void OnSynchronised() override { ShowPlot(); }

private:
    void PassThroughOthers();
    void TakePlot();
    void ShowPlot() const;
    void StandOnIsland();
    bool IsAtHandsPace();
    void CmdPlace(const std::string& name, const Vector3& position, const Quaternion& rotation);
    void CmdTakeBack(const Ref<PlaceableObject>& piece, int32_t request);
    void CmdPutBack();
    void CmdGiveUp();
    void RpcHold(int32_t request);
    void CmdTake(const Ref<ItemDrop>& drop);
    void CmdMove(int32_t from, int32_t to);
    void CmdDrop(int32_t slot);
    void DropSlot(int32_t slot);
    void DropAll();
    ItemSlot* Slot(int32_t index) const;

    /// Real time in seconds. Each command by which a client builds, takes or drops something adds the time
    /// that a player needs for it. While this is too far in the future, the host ignores such commands, see
    /// IsAtHandsPace().
    double busyUntil = 0;
    BuiltPiece taken;           ///< see Taken(); without a name if there is none
    size_t takenObstacles = 0;  ///< number of colliders that were in its place when he took it back
    int32_t takenRequest = 0;   ///< the BSystem::request by which he took it back
};

}  // namespace Game
