#pragma once

#include "game/monetisation/GadsmeCrossPromoObject.h"
#include "platform/render/PictureView.h"
#include "platform/vendors/BillboardKit.h"

namespace Game {

/// A billboard in the city. Shows the partner's advertisement, or one of our own games while there is none.
class GadsmeSceneObject : public Component {
public:
    static void Describe(TypeBuilder<GadsmeSceneObject>& type);

    Ref<SceneObject> content;    ///< active while billboards are enabled; if null, this object
    Ref<PictureView> placement;  ///< shows the partner's picture; if null, the first one below this object
    Ref<GadsmeCrossPromoObject> crossPromoObject;

    bool placementClickDefault = true;  ///< the player can tap the billboard

    void CrossPromoClicked();          ///< call when the player taps the advertised game
    void RandomizeCrossPromoObject();  ///< shows another game of ours
    void DisablePlacementCollider();   ///< nothing can be tapped any more, and our own game is hidden

    void OnCreate() override;
    void OnDestroy() override;

private:
    void GadsmeBindingInitialized(bool isEnabled, bool useOnlyCP, bool forceClicable);
    /// `picture` is null if loading it has failed.
    void ShowContent(const std::shared_ptr<Picture>& picture);

    BillboardKit::Placement surface;
    bool isOffered = false;   ///< whether `surface` was added to the BillboardKit
    bool canBeTapped = true;  ///< false after DisablePlacementCollider()
};

}  // namespace Game
