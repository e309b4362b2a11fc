#include "game/multiplayer/spare/PlayerMiniMapCircle.h"

#include "game/base/Show.h"
#include "game/world/bots/PlayerAI.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void PlayerMiniMapCircle::Describe(TypeBuilder<PlayerMiniMapCircle>& type) {
    type.Field<&PlayerMiniMapCircle::PlayerCicle>()
        .Field<&PlayerMiniMapCircle::PlayerCircleColor>()
        .Field<&PlayerMiniMapCircle::EnemyCircleColor>()
        .Field<&PlayerMiniMapCircle::MiniMap>()
        .Field<&PlayerMiniMapCircle::isPlayer>();
}

void PlayerMiniMapCircle::OnFrame() {
    SetActive(MiniMap, isPlayer);
    if (PlayerCicle) {
        PlayerCicle->SetColor(isPlayer ? PlayerCircleColor : EnemyCircleColor);
        auto bot = Owner().Root().Find<PlayerAI>();
        if (!isPlayer && bot && bot->isSetAsAi) PlayerCicle->Owner().Destroy();
    }
    SetEnabled(false);
}

void UIElementFaceCamera::Describe(TypeBuilder<UIElementFaceCamera>& type) {
    type.Field<&UIElementFaceCamera::uiElement>();
}

void UIElementFaceCamera::OnFrame() {
    if (!*_camera) {
        _camera = World().FindByName("MainCamera");
    } else if (uiElement) {
        uiElement->SetRotation((*_camera)->Rotation());
    }
}

void RegisterPlayerMiniMapCircle(TypeRegistry& types) {
    AddComponent<PlayerMiniMapCircle>(types, "Game.PlayerMiniMapCircle");
    AddComponent<UIElementFaceCamera>(types, "Game.UIElementFaceCamera");
}

}  // namespace Game
