#include "game/shell/hud/IndicatorHintArrow.h"

namespace Game {

void IndicatorHintArrow::Describe(TypeBuilder<IndicatorHintArrow>& type) {
    type.Field<&IndicatorHintArrow::playerIndicator>()
        .Field<&IndicatorHintArrow::vehicleIndicator>()
        .Field<&IndicatorHintArrow::calculateDir>();
}

void IndicatorHintArrow::OnStart() {
    if (!playerParent) playerParent = Owner().Parent();
    if (vehicleIndicator) vehicleIndicator->SetActive(false);
}

void IndicatorHintArrow::SetVehicleView(SceneObject* anchor) {
    if (!playerParent) playerParent = Owner().Parent();
    if (anchor) Owner().SetParent(anchor);
    Owner().SetLocalPosition(anchor ? Vector3{} : Vector3{0, 1.5f, 0});
    auto scale = anchor ? 1.2f : 0.7f;
    Owner().SetLocalScale({scale, scale, scale});
    playerView = false;
}

void IndicatorHintArrow::SetPlayerView() {
    if (playerParent) Owner().SetParent(playerParent);
    Owner().SetLocalPosition({});
    Owner().SetLocalScale({1, 1, 1});
    playerView = true;
}

void RegisterIndicatorHintArrow(TypeRegistry& types) {
    AddComponent<IndicatorHintArrow>(types, "Game.IndicatorHintArrow");
}

}  // namespace Game
