#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// A sign in the world that the player taps. It is seen where its object's parent is, but before everything
/// else, never below the controls at the edges of the screen, and never so large that it hides what it
/// belongs to.
class ReachableSign : public Component {
public:
    static void Describe(TypeBuilder<ReachableSign>& type);

    bool staysAbove = false;  ///< out of sight with what it belongs to, for nobody needs it then

    void OnLateFrame() override;
};

}  // namespace Game
