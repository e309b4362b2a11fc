#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Component.h"

namespace Game {

/// A sign that the player taps. It appears at its object's parent, in front of everything else. It keeps away
/// from the controls at the edges of the screen, and is never so large that it hides the parent.
class ReachableSign : public Component {
public:
    static void Describe(TypeBuilder<ReachableSign>& type);

    /// Keeps the sign exactly at the parent's place, even if that is off the screen or behind other things.
    bool staysAbove = false;

    void OnLateFrame() override;
};

}  // namespace Game
