#include "game/multiplayer/PlayerLook.h"

#include <algorithm>
#include <utility>

#include "game/world/people/CharactersController.h"
#include "platform/core/TypeSource.h"
#include "platform/models/ModelView.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"

namespace Game {

void PlayerLook::Describe(TypeBuilder<PlayerLook>& type) {
    type.Field<&PlayerLook::number>(Synchronised())
        .Field<&PlayerLook::people>()
        .Method("Choose", &PlayerLook::Choose, Command());
}

void PlayerLook::OnStart() {
    if (IsMine()) CallHost<&PlayerLook::Choose>(CharactersController::ChoosedCharacter);
}

void PlayerLook::Choose(int32_t character) {
    if (character < 0 || character >= static_cast<int32_t>(people.size())) return;
    if (std::exchange(wanted, character) < 0) StartRoutine(TakeChoice(*this));
}

Routine PlayerLook::TakeChoice(PlayerLook& look) {
    co_yield EndOfFrame();
    look.Take(std::exchange(look.wanted, -1));
}

void PlayerLook::Take(int32_t character) {
    auto count = static_cast<int32_t>(people.size());
    auto others = World().FindAll<PlayerLook>();
    auto isTaken = [&](int32_t choice) {
        return std::ranges::any_of(others,
                                   [&](auto& other) { return &*other != this && other->number == choice; });
    };
    number = character;
    for (int32_t tried = 0; tried < count && isTaken(number); ++tried) number = (number + 1) % count;
    Show();
}

void PlayerLook::Show() {
    auto view = Find<ModelView>();
    if (!view || number < 0 || number >= static_cast<int32_t>(people.size())) return;
    auto model = Resources::Current().LoadModel(people[static_cast<size_t>(number)]);
    if (model && model != view->model) view->Show(model);
}

void RegisterPlayerLook(TypeRegistry& types) {
    AddComponent<PlayerLook, Networked>(types, "Game.PlayerLook");
}

}  // namespace Game
