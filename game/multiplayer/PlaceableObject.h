#pragma once

#include "game/multiplayer/PlaceableSO.h"
#include "platform/network/Networked.h"

namespace Game {

/// Something that a player has built. It has zones at its edges, where the next piece can join it.
class PlaceableObject : public Networked {
public:
    static void Describe(TypeBuilder<PlaceableObject>& type);

    int32_t ownerId = 0;  ///< the person who built it, see Client; 0 is the host
    std::string placeableSOUniqueName;
    const PlaceableSO* placeableSO = nullptr;

    /// For everybody; on the host only.
    static SceneObject* Place(int32_t ownerId, const std::string& uniqueName, const Vector3& position,
                              const Quaternion& rotation);
    void OnCreate() override;  ///< at once, or two could be built in one place

private:
    void ShowModel();
    void CreateTrigger(PlaceableSO::Direction direction, PlaceableSO::Type type, const Vector3& position);
    void CreateFloorTriggers();
    void CreateWallTriggers();
};

struct FirstPiece {
    static void Describe(TypeBuilder<FirstPiece>& type);
    std::string placeableSOUniqueName;
    Vector3 position, rotation;  ///< the latter in degrees
};

/// What stands there before anybody has built. The host places it.
class FirstPieces : public Component {
public:
    static void Describe(TypeBuilder<FirstPieces>& type);
    std::vector<FirstPiece> objects;
    void OnStart() override;

private:
    void Place();
};

}  // namespace Game
