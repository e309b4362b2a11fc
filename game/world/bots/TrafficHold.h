#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class TrafficController;

/// The streets are empty for as long as anybody holds them so: a race, a chase. One for each who does; it
/// lets go when it ends.
class TrafficHold {
public:
    TrafficHold() = default;
    TrafficHold(const TrafficHold&) = delete;
    TrafficHold& operator=(const TrafficHold&) = delete;
    ~TrafficHold() { Release(); }

    void Take();
    void Release();

private:
    WeakRef<TrafficController> held;
};

}  // namespace Game
