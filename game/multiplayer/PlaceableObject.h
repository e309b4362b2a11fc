#pragma once

#include "game/multiplayer/PlaceableSO.h"
#include "platform/network/Networked.h"

namespace Game {

/// A piece that a player has built. Floors and walls create zones at their edges, to which BSystem snaps
/// the next piece.
class PlaceableObject : public Networked {
public:
    static void Describe(TypeBuilder<PlaceableObject>& type);

    int32_t ownerId = 0;  ///< Client::account of the player who has built it; 0: the host
    std::string placeableSOUniqueName;
    const PlaceableSO* placeableSO = nullptr;

    /// Builds a piece that all players see. Only the host may call this.
    static SceneObject* Place(int32_t ownerId, const std::string& uniqueName, const Vector3& position,
                              const Quaternion& rotation);
    static inline Static<std::vector<PlaceableObject*>> all;
    void OnEnable() override { all->push_back(this); }
    void OnDisable() override { std::erase(*all, this); }
    /// Creates the model with its colliders. OnStart() would be too late: until the colliders exist,
    /// another piece could be built in the same place.
    void OnCreate() override;

private:
    void ShowModel();
    void CreateTrigger(PlaceableSO::Direction direction, PlaceableSO::Type type, const Vector3& position);
    void CreateFloorTriggers();
    void CreateWallTriggers();
};

/// A piece as it is described in scene files and in the stored island.
struct BuiltPiece {
    static void Describe(TypeBuilder<BuiltPiece>& type);
    void Place() const;  ///< builds it

    std::string placeableSOUniqueName;
    Vector3 position, rotation;  ///< rotation in degrees
    int32_t ownerId = 0;         ///< see PlaceableObject::ownerId
};

/// The pieces that stand on a new island. The host builds them.
class FirstPieces : public Component {
public:
    static void Describe(TypeBuilder<FirstPieces>& type);
    std::vector<BuiltPiece> objects;
    void OnStart() override;

private:
    void Place();
};

}  // namespace Game
