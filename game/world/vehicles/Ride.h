#pragma once

#include <cstdint>

#include "game/base/Namespaces.h"
#include "platform/core/Ref.h"

namespace Game {

class VehicleDriver;
class VehicleSync;
struct Seat;

/// Which vehicle a character uses, and at which stage he is. Only the character's PlayerInteraction stores
/// this: seats and machines read it to find their occupant.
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
    WeakRef<VehicleSync> car;        ///< a kit vehicle; null in a machine
    const Seat* seat = nullptr;      ///< his seat in `car`; exists as long as the car
    WeakRef<VehicleDriver> machine;  ///< a machine, which has a single seat; null in a kit vehicle

    bool IsOn() const { return stage != Stage::None; }
    bool IsInside() const { return stage >= Stage::Entering; }
    /// Whether the character has the vehicle, or is about to take it.
    bool IsInCommand() const { return stage >= Stage::Taking && stage <= Stage::Seated; }
};

}  // namespace Game
