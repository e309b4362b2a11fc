#pragma once

#include "game/monetisation/GadsmeCrossPromoObject.h"
#include "platform/render/PictureView.h"
#include "platform/vendors/BillboardKit.h"

namespace Game {

/// A board in the city: what a partner has for it, or until then one of our own games.
class GadsmeSceneObject : public Component {
public:
    static void Describe(TypeBuilder<GadsmeSceneObject>& type);

    Ref<SceneObject> content;    ///< active while the feature is on; if null, this object
    Ref<PictureView> placement;  ///< shows what the partner has; if null, the first one below this object
    Ref<GadsmeCrossPromoObject> crossPromoObject;

    bool placementClickDefault = true;  ///< it can be tapped

    void CrossPromoClicked();          ///< for the board's button
    void RandomizeCrossPromoObject();  ///< shows another game of ours
    void DisablePlacementCollider();   ///< nothing on the board can be tapped any more

    void OnCreate() override;
    void OnDestroy() override;

private:
    void GadsmeBindingInitialized(bool isEnabled, bool useOnlyCP, bool forceClicable);
    void ShowContent(const std::shared_ptr<Picture>& picture);  ///< none: it failed

    BillboardKit::Placement surface;
    bool isOffered = false;  ///< to the partner
};

}  // namespace Game
