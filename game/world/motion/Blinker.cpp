#include "game/world/motion/Blinker.h"

#include "platform/core/TypeSource.h"

namespace Game {

void Blinker::Describe(TypeBuilder<Blinker>& type) { type.Field<&Blinker::seconds>(); }

Routine Blinker::Blink(Blinker& blinker) {
    for (size_t shown = 0;; ++shown) {
        auto lamps = blinker.Owner().Children();
        for (size_t i = 0; i < lamps.size(); ++i) lamps[i]->SetActive(i == shown % lamps.size());
        co_yield Seconds(blinker.seconds);
    }
}

void RegisterBlinker(TypeRegistry& types) { AddComponent<Blinker>(types, "Game.Blinker"); }

}  // namespace Game
