#pragma once

#include <string>

#include "game/monetisation/DisplayAppTypeIDs.h"
#include "platform/scene/Component.h"

namespace Game {

/// On a button: leads to one of our other games in the store.
class DisplayAppButtonUI : public Component {
public:
    static void Describe(TypeBuilder<DisplayAppButtonUI>& type);

    std::string crossPromoType{DisplayAppTypeIDs::NONE};  ///< its type id

    void OnStart() override;
};

}  // namespace Game
