#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/network/Networked.h"

namespace Game {

/// Each player is whom he chose in the city. Of two who chose the same, the later is the next one that nobody
/// is, so that one can tell them apart.
class PlayerLook : public Networked {
public:
    static void Describe(TypeBuilder<PlayerLook>& type);

    int32_t number = 0;               ///< among the people
    std::vector<std::string> people;  ///< models, by character

    void Choose(int32_t character);  ///< on the host; of several in a frame the last one counts
    void OnEnable() override { Show(); }
    void OnStart() override;
    void OnSynchronised() override { Show(); }

private:
    static Routine TakeChoice(PlayerLook& look);
    void Take(int32_t character);
    void Show();
    int32_t wanted = -1;  ///< until the next frame
};

}  // namespace Game
