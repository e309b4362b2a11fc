#pragma once

#include <string>

#include "game/multiplayer/BSystem.h"

namespace Game {

/// For tests of building: each number key is meant to choose a piece. The keys don't do anything yet.
class BSystemDebug : public Component {
public:
    static void Describe(TypeBuilder<BSystemDebug>& type);

    // Names of the pieces
    std::string _digit1PlaceableSO, _digit2PlaceableSO, _digit3PlaceableSO, _digit4PlaceableSO,
        _digit5PlaceableSO, _digit6PlaceableSO, _digit7PlaceableSO, _digit8PlaceableSO, _digit9PlaceableSO;

    static void Choose(const PlaceableSO* placeable) { BSystem::Choose(placeable); }
};

}  // namespace Game
