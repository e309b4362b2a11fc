#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// What lies at the screen's lower edge makes room for a banner, for as long as there is one.
class AboveBanner : public Component {
public:
    static void Describe(TypeBuilder<AboveBanner>& type);

    float bannerHeight = 150;

    void OnEnable() override;
    void OnDisable() override;

private:
    void MoveTo(float height);

    float lifted = 0;
    ScopedConnection displays, hides;
};

}  // namespace Game
