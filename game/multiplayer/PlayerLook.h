#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/network/Networked.h"

namespace Game {

/// Tells players apart: each is another person.
class PlayerLook : public Networked {
public:
    static void Describe(TypeBuilder<PlayerLook>& type);

    int32_t number = 0;               ///< of the player
    std::vector<std::string> people;  ///< models, in turn

    void Wear(int32_t ofPlayer);
    void OnEnable() override { Wear(number); }
    void OnSynchronised() override { Wear(number); }
};

}  // namespace Game
