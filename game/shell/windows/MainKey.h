#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// On the one large button of a window: Enter and Space press it, too, once the window is fully there.
/// Buttons that cost something don't get it: who still shoots with Space would spend it unasked.
class MainKey : public Component {
public:
    static void Describe(TypeBuilder<MainKey>& type);

    Ref<SceneObject> videoSign;  ///< while it is shown the button starts a video, and only fingers press it

    void OnFrame() override;
};

}  // namespace Game
