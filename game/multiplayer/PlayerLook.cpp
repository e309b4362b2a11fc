#include "game/multiplayer/PlayerLook.h"

#include "platform/core/TypeSource.h"
#include "platform/models/ModelView.h"
#include "platform/resources/Resources.h"

namespace Game {

void PlayerLook::Describe(TypeBuilder<PlayerLook>& type) {
    type.Field<&PlayerLook::number>(Synchronised()).Field<&PlayerLook::people>();
}

void PlayerLook::Wear(int32_t ofPlayer) {
    number = ofPlayer;
    auto view = Find<ModelView>();
    if (!view || people.empty() || number < 0) return;
    auto model = Resources::Current().LoadModel(people[static_cast<size_t>(number) % people.size()]);
    if (model && model != view->model) view->Show(model);
}

void RegisterPlayerLook(TypeRegistry& types) {
    AddComponent<PlayerLook, Networked>(types, "Game.PlayerLook");
}

}  // namespace Game
