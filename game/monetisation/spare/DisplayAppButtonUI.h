#pragma once

#include <string>

#include "game/monetisation/DisplayAppTypeIDs.h"
#include "platform/scene/Component.h"

namespace Game {

/// For a button: opens the store page of one of our other games.
class DisplayAppButtonUI : public Component {
public:
    static void Describe(TypeBuilder<DisplayAppButtonUI>& type);

    std::string crossPromoType{DisplayAppTypeIDs::NONE};  ///< the game, by its id in DisplayAppTypeIDs

    void OnStart() override;
};

}  // namespace Game
