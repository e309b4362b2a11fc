#pragma once

#include <cstdint>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/core/TypeOf.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class PlayerInteraction;

/// A seat in a car or an aeroplane. See VehicleSync for its states.
struct Seat {
    static void Describe(TypeBuilder<Seat>& type);

    bool DriverSeat = false;
    Ref<SceneObject> SeatPoint;           ///< where the occupant's hips are
    Ref<SceneObject> EnterPoint;          ///< ground beside the door, where he stands after leaving
    Ref<SceneObject> _getKickedOutPoint;  ///< where the occupant is held while he is dragged out
    Ref<SceneObject> _kickOutPoint;       ///< where the person stands who drags him out
    /// Ids of the animations for getting in. The shortened one is played after the previous driver was
    /// dragged out.
    int32_t AnimID = 0, AnimShortenedID = 0;
    Ref<SceneObject> Door;
    Quaternion DoorOpened, DoorClosed;

    Routine LerpDoorAnimation;

    // These functions read the Ride of the seat's last occupant.
    WeakRef<PlayerInteraction> lastOccupant;  ///< who took the seat last; may have left
    PlayerInteraction* Occupant() const;      ///< also while he gets in or out; null if the seat is free
    SceneObject* Player() const;              ///< the occupant's object; he may be a bot
    bool PlayerSitting() const;
    bool ForcedExiting() const;
    bool IsChanging() const { return Occupant() && !PlayerSitting(); }  ///< somebody gets in or out

    SceneObject* GetKickedOutPoint() const { return _getKickedOutPoint ? _getKickedOutPoint : EnterPoint; }
    SceneObject* KickOutPoint() const { return _kickOutPoint ? _kickOutPoint : EnterPoint; }
    void Sync() const;  ///< moves the occupant to his place; call in each frame
};

/// Suits a person's vehicle animations to the height of this seat above the ground.
void FitToSeat(const SceneObject& person, const SceneObject* seat, const SceneObject& vehicle);

}  // namespace Game
