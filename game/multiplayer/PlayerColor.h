#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/network/Networked.h"

namespace Game {

/// Tells players apart: each wears a colour of his own.
class PlayerColor : public Networked {
public:
    static void Describe(TypeBuilder<PlayerColor>& type);

    int32_t number = 0;  ///< of the player
    std::string material = "top";
    std::vector<Color> colors;

    void Wear(int32_t ofPlayer);
    void OnEnable() override { Wear(number); }
    void OnSynchronised() override { Wear(number); }
};

}  // namespace Game
