#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// A sign in the world that the player taps. It appears where its object's parent is, but in front of
/// everything else, not under the controls at the edges of the screen, and never so large that it hides the
/// parent.
class ReachableSign : public Component {
public:
    static void Describe(TypeBuilder<ReachableSign>& type);

    bool staysAbove = false;  ///< stays at the parent's place, even when that is off the screen

    void OnLateFrame() override;
};

}  // namespace Game
