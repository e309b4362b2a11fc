#include "game/world/vehicles/Seat.h"

#include "game/base/PlaceCopy.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/animation/Animator.h"

namespace Game {

void Seat::Describe(TypeBuilder<Seat>& type) {
    type.Field<&Seat::DriverSeat>()
        .Field<&Seat::SeatPoint>()
        .Field<&Seat::EnterPoint>()
        .Field<&Seat::_getKickedOutPoint>()
        .Field<&Seat::_kickOutPoint>()
        .Field<&Seat::AnimID>()
        .Field<&Seat::AnimShortenedID>()
        .Field<&Seat::Door>()
        .Field<&Seat::DoorOpened>()
        .Field<&Seat::DoorClosed>();
}

PlayerInteraction* Seat::Occupant() const {
    auto last = lastOccupant.Get();
    return last && last->Holds(*this) ? last : nullptr;
}

SceneObject* Seat::Player() const {
    auto occupant = Occupant();
    return occupant ? &occupant->Owner() : nullptr;
}

bool Seat::PlayerSitting() const {
    auto occupant = Occupant();
    return occupant && occupant->ride.stage == Ride::Stage::Seated;
}

bool Seat::ForcedExiting() const {
    auto occupant = Occupant();
    return occupant && occupant->ride.stage == Ride::Stage::DraggedOut;
}

void Seat::Sync() const {
    auto occupant = Occupant();
    if (!occupant) return;
    auto isDraggedOut = occupant->ride.stage == Ride::Stage::DraggedOut;
    if (auto place = isDraggedOut ? GetKickedOutPoint() : SeatPoint.Get()) PutAt(occupant->Owner(), *place);
}

void FitToSeat(const SceneObject& person, const SceneObject* seat, const SceneObject& vehicle) {
    auto animator = person.Find<Animator>();
    if (!animator || !seat) return;
    auto at = vehicle.Rotation().Inverse() * (seat->Position() - vehicle.Position());
    animator->Set("SeatHeight", at.y);
}

}  // namespace Game
