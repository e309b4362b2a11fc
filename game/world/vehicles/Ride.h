#pragma once

#include <cstdint>

#include "game/base/Namespaces.h"
#include "platform/core/Ref.h"

namespace Game {

class VehicleDriver;
class VehicleSync;
struct Seat;

/// Which vehicle a character uses, and whether he gets in, sits inside or gets out. Only the character's
/// PlayerInteraction stores this: seats and machines read it to find their occupant.
struct Ride {
    enum class Stage : uint8_t {
        None,        ///< on foot
        Taking,      ///< drags the driver out to take his seat
        Entering,    ///< gets in; from now on he has the seat
        Seated,      ///< sits in the vehicle
        Leaving,     ///< gets out
        DraggedOut,  ///< is dragged out by somebody else
    };

    Stage stage = Stage::None;
    WeakRef<VehicleSync> car;        ///< the car or aeroplane; null if he uses a machine
    const Seat* seat = nullptr;      ///< his seat in `car`; exists as long as the car
    WeakRef<VehicleDriver> machine;  ///< for example an excavator; null if he uses a car or aeroplane

    bool IsOn() const { return stage != Stage::None; }
    bool IsInside() const { return stage >= Stage::Entering; }
    /// True from the moment when he starts to drag the driver out, or to get in, until he starts to get out.
    bool IsInCommand() const { return stage >= Stage::Taking && stage <= Stage::Seated; }
};

}  // namespace Game
