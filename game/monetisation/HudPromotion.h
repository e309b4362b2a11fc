#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Advertises another game of ours with a small animated icon in the HUD, while the player is on foot and not
/// in a mission.
class HudPromotion : public Component {
public:
    static void Describe(TypeBuilder<HudPromotion>& type);

    /// Must be inactive in the template, so that OnStart() can add its components before they start.
    Ref<SceneObject> icon;
    Ref<Image> picture;  ///< the Image on the object `icon` or below it

    void OnStart() override;
    void OnFrame() override;
};

}  // namespace Game
