#pragma once

#include "game/monetisation/DisplayAppCrossPromoInfo.h"
#include "game/world/effects/WorldText.h"
#include "platform/physics/Collider.h"
#include "platform/render/PictureView.h"

namespace Game {

/// One of our own games on a board, to be tapped.
class GadsmeCrossPromoObject : public Component {
public:
    static void Describe(TypeBuilder<GadsmeCrossPromoObject>& type);

    std::vector<Ref<SceneObject>> crossPromoContents;  ///< what is seen
    Ref<Collider> crossPromoCollider;
    Ref<PictureView> icon;
    Ref<WorldText> title;
    DisplayAppEnumType displayApp = DisplayAppEnumType::NONE;

    void Initialize(const DisplayAppCrossPromoInfo& info);
    void SetEnable(bool state);
};

}  // namespace Game
