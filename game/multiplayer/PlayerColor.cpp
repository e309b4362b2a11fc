#include "game/multiplayer/PlayerColor.h"

#include "platform/core/TypeSource.h"
#include "platform/models/ModelView.h"

namespace Game {

void PlayerColor::Describe(TypeBuilder<PlayerColor>& type) {
    type.Field<&PlayerColor::number>(Synchronised())
        .Field<&PlayerColor::material>()
        .Field<&PlayerColor::colors>();
}

void PlayerColor::Wear(int32_t ofPlayer) {
    number = ofPlayer;
    auto view = Find<ModelView>();
    if (view && !colors.empty() && number >= 0)
        view->SetColor(material, colors[static_cast<size_t>(number) % colors.size()]);
}

void RegisterPlayerColor(TypeRegistry& types) {
    AddComponent<PlayerColor, Networked>(types, "Game.PlayerColor");
}

}  // namespace Game
