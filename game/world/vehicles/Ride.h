#pragma once

#include <cstdint>

#include "game/base/Namespaces.h"
#include "platform/core/Ref.h"

namespace Game {

class VehicleDriver;
class VehicleSync;
struct Seat;

/// Where a character is with vehicles. He owns it, and nobody else keeps any of it: seats, machines and all
/// who want to know who sits where (the occupant) ask him.
struct Ride {
    enum class Stage : uint8_t {
        None,        ///< on his feet
        Taking,      ///< drags the driver out, whose seat he wants
        Entering,    ///< from here on he holds the seat
        Seated,      ///<
        Leaving,     ///<
        DraggedOut,  ///< by somebody else
    };

    Stage stage = Stage::None;
    WeakRef<VehicleSync> car;        ///< a kit vehicle, with its seat
    const Seat* seat = nullptr;      ///< as good as the car
    WeakRef<VehicleDriver> machine;  ///< or one that has a single seat

    bool IsOn() const { return stage != Stage::None; }
    bool IsInside() const { return stage >= Stage::Entering; }
    /// The vehicle is his, or soon will be.
    bool IsInCommand() const { return stage >= Stage::Taking && stage <= Stage::Seated; }
};

}  // namespace Game
