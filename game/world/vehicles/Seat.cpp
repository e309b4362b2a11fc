#include "game/world/vehicles/Seat.h"

#include "game/base/PlaceCopy.h"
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

void Seat::Sync() const {
    auto place = ForcedExiting ? GetKickedOutPoint() : SeatPoint.Get();
    if (Player && place) PutAt(*Player, *place);
}

void FitToSeat(const SceneObject& person, const SceneObject* seat, const SceneObject& vehicle) {
    auto animator = person.Find<Animator>();
    if (!animator || !seat) return;
    auto at = vehicle.Rotation().Inverse() * (seat->Position() - vehicle.Position());
    animator->Set("SeatHeight", at.y);
}

}  // namespace Game
