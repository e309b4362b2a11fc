#include "game/world/people/CharactersController.h"

#include <algorithm>

#include "game/base/PlaceCopy.h"
#include "game/base/Show.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"

namespace Game {

using CharactersParameters = CharactersController::CharactersParameters;

namespace {

StoredFlag UnlockedFlag(int32_t id) { return {"Character" + std::to_string(id), FlagForm::Five}; }

}  // namespace

void CharactersParameters::Describe(TypeBuilder<CharactersParameters>& type) {
    type.Field<&CharactersParameters::id>()
        .Field<&CharactersParameters::name>()
        .Field<&CharactersParameters::price>()
        .Field<&CharactersParameters::powerBonus>()
        .Field<&CharactersParameters::healthBonus>()
        .Field<&CharactersParameters::earningsBonus>()
        .Field<&CharactersParameters::speedBonus>()
        .Field<&CharactersParameters::priceItem>()
        .Field<&CharactersParameters::playerInstance>()
        .Field<&CharactersParameters::faceImage>();
}

bool CharactersParameters::IsUnlocked() const {
    auto flag = UnlockedFlag(id);
    if (priceItem.priceType == PriceType::None && !flag) flag = true;
    return flag;
}
void CharactersParameters::SetUnlocked(bool value) const { UnlockedFlag(id) = value; }

void CharactersController::Describe(TypeBuilder<CharactersController>& type) {
    type.Field<&CharactersController::players>()
        .Field<&CharactersController::facesImages>()
        .Field<&CharactersController::charactersParameters>()
        .Method("UnlockCharacter", &CharactersController::UnlockCharacter)
        .Method("SelectCharacter", &CharactersController::SelectCharacter)
        .Method("SetPlayerPosAndRot", &CharactersController::SetPlayerPosAndRot);
}

void CharactersController::OnStart() { StartRoutine(ApplyChoice(*this)); }

Routine CharactersController::ApplyChoice(CharactersController& controller) {
    co_yield Seconds(0.3f);
    controller.SelectCharacter(ChoosedCharacter);
}

void CharactersController::UnlockCharacter(int32_t index) {
    if (auto character = GetCharacterParameters(index)) character->SetUnlocked(true);
}

/// Takes the character out of his vehicle, and lets him stand up if he lies on the ground. Call this before
/// switching to another character: that ends his routines, so he could never get out or up by himself.
static void LeaveAsHeWas(Player& player) {
    if (player.playerInteraction) player.playerInteraction->StepOutAtOnce();
    if (player.healthModule) player.healthModule->EndFall();
}

void CharactersController::SelectCharacter(int32_t index) {
    // Ignore an unknown index, or no character would be active. It may have been stored by a version of the
    // game with more characters.
    if (!players.empty() && (index < 0 || index >= static_cast<int32_t>(players.size()))) return;
    auto chosen = players.empty() ? nullptr : players[static_cast<size_t>(index)].Get();
    OnCharacterSelected.Raise(index);
    ChoosedCharacter = index;
    if (auto current = Player::Instance->Get()) {
        // A dead player stays, as he still has to show the fail page. The new character appears in the next
        // scene.
        if (current->healthModule && current->healthModule->currentHealth <= 0) return;
        if (current != chosen) LeaveAsHeWas(*current);
        for (auto& player : players) {
            if (player) PutAt(player->Owner(), current->Owner());
        }
    }
    for (size_t i = 0; i < players.size(); ++i) {
        if (players[i]) players[i]->Owner().SetActive(static_cast<int32_t>(i) == index);
    }
    if (chosen) chosen->ActivatePlayer();
    SetOneActive(facesImages, index);
}

const CharactersParameters* CharactersController::GetCharacterParameters(int32_t index) const {
    auto isThere = index >= 0 && index < static_cast<int32_t>(charactersParameters.size());
    return isThere ? &charactersParameters[static_cast<size_t>(index)] : nullptr;
}

const CharactersParameters* CharactersController::GetCharacterParameters(std::string_view name) const {
    auto found = std::ranges::find(charactersParameters, name, &CharactersParameters::name);
    return found == charactersParameters.end() ? nullptr : &*found;
}

void CharactersController::SetPlayerPosAndRot(const Vector3& position) {
    for (auto& player : players) {
        if (player) player->Teleport(position);
    }
}

void RegisterCharactersController(TypeRegistry& types) {
    types.Add<CharactersParameters>("Game.CharactersController+CharactersParameters");
    AddComponent<CharactersController>(types, "Game.CharactersController");
}

}  // namespace Game
