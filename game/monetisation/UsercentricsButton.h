#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// For a button: opens the page where the player can change his consent to the use of his data.
class UsercentricsButton : public Component {
public:
    static void Describe(TypeBuilder<UsercentricsButton>& type);
    void ButtonClick();
};

}  // namespace Game
