#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// Leads back to what the player has decided about data.
class UsercentricsButton : public Component {
public:
    static void Describe(TypeBuilder<UsercentricsButton>& type);
    void ButtonClick();
};

}  // namespace Game
