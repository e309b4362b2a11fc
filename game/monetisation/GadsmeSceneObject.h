#pragma once

#include "game/monetisation/GadsmeCrossPromoObject.h"
#include "platform/render/PictureView.h"
#include "platform/vendors/BillboardKit.h"

namespace Game {

/// A board in the city: what a partner has for it, or until then one of our own games.
class GadsmeSceneObject : public Component {
public:
    static void Describe(TypeBuilder<GadsmeSceneObject>& type);

    Ref<SceneObject> content;    ///< there while the feature is on
    Ref<PictureView> placement;  ///< shows what the partner has
    Ref<GadsmeCrossPromoObject> crossPromoObject;

    bool placementClickDefault = true;  ///< it can be tapped

    void CrossPromoClicked();  ///< for the board's button

    void OnCreate() override;
    void OnDestroy() override;

private:
    void GadsmeBindingInitialized(bool isEnabled, bool useOnlyCP, bool forceClicable);
    void RandomizeCrossPromoObject();
    void ShowContent(const std::shared_ptr<Picture>& picture);  ///< none: it failed

    BillboardKit::Placement surface;
    bool isOffered = false;  ///< to the partner
};

}  // namespace Game
