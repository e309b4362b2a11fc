#include "game/monetisation/AboveBanner.h"

#include "game/monetisation/ZQPluginsBinding.h"
#include "platform/canvas/Rectangle.h"

namespace Game {

void AboveBanner::Describe(TypeBuilder<AboveBanner>& type) { type.Field<&AboveBanner::bannerHeight>(); }

void AboveBanner::OnEnable() {
    displays = ZQPluginsBinding::BannerDisplayEvent.Add([this] { MoveTo(bannerHeight); });
    hides = ZQPluginsBinding::BannerHideEvent.Add([this] { MoveTo(0); });
    MoveTo(ZQPluginsBinding::isBannerSeen ? bannerHeight : 0);
}

void AboveBanner::OnDisable() {
    displays.Disconnect();
    hides.Disconnect();
}

void AboveBanner::MoveTo(float height) {
    auto& place = Rectangle::Of(Owner());
    auto position = place.AnchoredPosition();
    position.y += height - std::exchange(lifted, height);
    place.SetAnchoredPosition(position);
}

void RegisterAboveBanner(TypeRegistry& types) { AddComponent<AboveBanner>(types, "Game.AboveBanner"); }

}  // namespace Game
