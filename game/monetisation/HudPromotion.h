#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Another game of ours as a small moving icon over the running game, while the player strolls about: not at
/// the wheel and not during missions.
class HudPromotion : public Component {
public:
    static void Describe(TypeBuilder<HudPromotion>& type);

    Ref<SceneObject> icon;  ///< not active at first
    Ref<Image> picture;     ///< on or below the icon

    void OnStart() override;
    void OnFrame() override;
};

}  // namespace Game
