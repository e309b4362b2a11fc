#pragma once

#include "game/monetisation/DisplayAppCrossPromoInfo.h"
#include "platform/physics/Collider.h"
#include "platform/render/PictureView.h"
#include "sdk/localization/LocalizedTextMesh.h"

namespace Game {

/// Shows one of our own games on a billboard. The player can tap it.
class GadsmeCrossPromoObject : public Component {
public:
    static void Describe(TypeBuilder<GadsmeCrossPromoObject>& type);

    Ref<SceneObject> crossPromoContent;                ///< shown and hidden by SetEnable()
    std::vector<Ref<SceneObject>> crossPromoContents;  ///< further objects, shown and hidden as well
    /// If true, Initialize() gives this object the pose of crossPromoContent.
    bool overrideTransValByContentVal = true;
    Ref<Collider> crossPromoCollider;
    Ref<PictureView> icon;
    Ref<Veltrane::Localization::LocalizedTextMesh> title;
    std::string displayApp{DisplayAppTypeIDs::NONE};  ///< type id of the game that is shown

    void Initialize(const DisplayAppCrossPromoInfo& info);
    void SetEnable(bool state);
};

}  // namespace Game
