#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class TrafficController;

/// Keeps the streets free of traffic, for example during a race or a chase. Each race or chase has its own
/// TrafficHold. Traffic returns when all of them have been released or destroyed.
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
