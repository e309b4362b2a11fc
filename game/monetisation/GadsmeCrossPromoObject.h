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

    Ref<SceneObject> crossPromoContent;                ///< what is seen
    std::vector<Ref<SceneObject>> crossPromoContents;  ///< more of it
    bool overrideTransValByContentVal = true;          ///< stands where crossPromoContent does
    Ref<Collider> crossPromoCollider;
    Ref<PictureView> icon;
    Ref<Veltrane::Localization::LocalizedTextMesh> title;
    std::string displayApp{DisplayAppTypeIDs::NONE};  ///< type id of the game that is shown

    void Initialize(const DisplayAppCrossPromoInfo& info);
    void SetEnable(bool state);
};

}  // namespace Game
