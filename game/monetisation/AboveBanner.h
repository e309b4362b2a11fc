#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// For an element at the lower edge of the screen: moves it up while a banner is shown.
class AboveBanner : public Component {
public:
    static void Describe(TypeBuilder<AboveBanner>& type);

    float bannerHeight = 150;  ///< in units of the canvas

    void OnEnable() override;
    void OnDisable() override;

private:
    void MoveTo(float height);

    float lifted = 0;
    ScopedConnection displays, hides;
};

}  // namespace Game
