#include "game/world/bots/TrafficHold.h"

#include "game/world/bots/TrafficController.h"

namespace Game {

void TrafficHold::Take() {
    if (held) return;
    held = *TrafficController::Instance;
    if (held) held->Stop();
}

void TrafficHold::Release() {
    if (auto traffic = std::exchange(held, nullptr)) traffic->Resume();
}

}  // namespace Game
