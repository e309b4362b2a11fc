#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/network/Networked.h"

namespace Game {

/// Shows a player as the character that he has chosen in the city. If another player has chosen the same
/// character, he gets the next one that is free, so that they can be told apart.
class PlayerLook : public Networked {
public:
    static void Describe(TypeBuilder<PlayerLook>& type);

    int32_t number = 0;               ///< index in `people`
    std::vector<std::string> people;  ///< paths of the models, in the order of the characters

    /// Call on the host. Of several calls in a frame, only the last has an effect.
    void Choose(int32_t character);
    void OnEnable() override { Show(); }
    void OnStart() override;
    void OnSynchronised() override { Show(); }

private:
    static Routine TakeChoice(PlayerLook& look);
    void Take(int32_t character);
    void Show();
    int32_t wanted = -1;  ///< character that Take() gets at the end of the frame; -1: none
};

}  // namespace Game
