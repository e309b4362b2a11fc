#pragma once

#include <cstdint>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/core/TypeOf.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class PlayerInteraction;

/// A place in a kit vehicle for one occupant. See VehicleSync for its states.
struct Seat {
    static void Describe(TypeBuilder<Seat>& type);

    bool DriverSeat = false;
    Ref<SceneObject> SeatPoint;               ///< where the occupant's hips are
    Ref<SceneObject> EnterPoint;              ///< free ground beside the door: where one stands after leaving
    Ref<SceneObject> _getKickedOutPoint;      ///< where one who is dragged out of here is held
    Ref<SceneObject> _kickOutPoint;           ///< where one stands who drags him out
    int32_t AnimID = 0, AnimShortenedID = 0;  ///< numbers of the animations; shortened: after a drag-out
    Ref<SceneObject> Door;
    Quaternion DoorOpened, DoorClosed;

    Routine LerpDoorAnimation;

    // Answered by the character's Ride
    WeakRef<PlayerInteraction> lastOccupant;
    PlayerInteraction* Occupant() const;  ///< from the request to the end of the exit
    SceneObject* Player() const;          ///< his object
    bool PlayerSitting() const;
    bool ForcedExiting() const;
    bool IsChanging() const { return Occupant() && !PlayerSitting(); }  ///< somebody gets in or out

    SceneObject* GetKickedOutPoint() const { return _getKickedOutPoint ? _getKickedOutPoint : EnterPoint; }
    SceneObject* KickOutPoint() const { return _kickOutPoint ? _kickOutPoint : EnterPoint; }
    void Sync() const;  ///< keeps the occupant in his place
};

/// Lets a person's animations for vehicles be those for a seat as high above the ground as this one.
void FitToSeat(const SceneObject& person, const SceneObject* seat, const SceneObject& vehicle);

}  // namespace Game
