#pragma once

#include "game/monetisation/DisplayAppCrossPromoInfo.h"
#include "platform/physics/Collider.h"
#include "platform/render/PictureView.h"
#include "sdk/localization/LocalizedTextMesh.h"

namespace Game {

/// One of our own games on a board, to be tapped.
class GadsmeCrossPromoObject : public Component {
public:
    static void Describe(TypeBuilder<GadsmeCrossPromoObject>& type);

    std::vector<Ref<SceneObject>> crossPromoContents;  ///< what is seen
    Ref<Collider> crossPromoCollider;
    Ref<PictureView> icon;
    Ref<Veltrane::Localization::LocalizedTextMesh> title;
    DisplayAppEnumType displayApp = DisplayAppEnumType::NONE;

    void Initialize(const DisplayAppCrossPromoInfo& info);
    void SetEnable(bool state);
};

}  // namespace Game
