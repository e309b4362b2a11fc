#include "game/multiplayer/IslandHud.h"

#include <utility>

#include "game/base/LocalizeString.h"
#include "game/base/Show.h"
#include "game/multiplayer/BSystem.h"
#include "game/multiplayer/IslandPlayer.h"
#include "game/multiplayer/SlotMachineManager.h"
#include "game/multiplayer/TPCameraController.h"
#include "game/multiplayer/UICategory.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {
namespace {

/// What F does now.
std::string Deed() {
    if (TPCameraController::IsBusy()) return {};
    if (SlotMachineManager::InReach()) return LocalizeString::GetLocalize("friends/play_here");
    auto player = IslandPlayer::Local->Get();
    auto drop = player ? player->InReach() : nullptr;
    auto item = drop ? drop->item.itemSO() : nullptr;
    if (!item) return {};
    auto name = LocalizeString::GetLocalize("item/" + item->uniqueName, item->uniqueName);
    if (drop->amount > 1) name += " (" + std::to_string(drop->amount) + ")";
    return Replaced(LocalizeString::GetLocalize("friends/pick_up"), "{0}", name);
}

}  // namespace

void IslandHud::Describe(TypeBuilder<IslandHud>& type) {
    type.Field<&IslandHud::building>().Field<&IslandHud::interaction>().Method("Place", &IslandHud::Place);
}

void IslandHud::Place() {
    if (auto system = BSystem::Instance->Get()) system->Place();
}

void IslandHud::OnFrame() {
    if (Core::UI && Input::Current().WentDown(Key::B)) {
        auto bag = Core::UI->GetWindow("Inventory");
        if (bag && bag->IsVisible()) {
            bag->Hide();
        } else if (bag && !TPCameraController::IsBusy()) {
            bag->Show();
        }
    }
    auto isBusy = TPCameraController::IsBusy();
    auto wasFree = !std::exchange(wasBusy, isBusy);  // or the key that closes the menu would do it
    if (wasFree && !isBusy && Input::Current().WentDown(Key::Back)) BSystem::Choose(nullptr);
    ShowBuilding();
    ShowInteraction();
}

void IslandHud::ShowBuilding() {
    auto piece = *BSystem::currentPlaceableSO;
    if (std::exchange(shownPiece, piece) != piece) {
        SetActive(building, piece != nullptr);
        if (piece && building) UICategory::ShowPiece(*building, piece->uniqueName, piece->sprite);
    }
    auto system = BSystem::Instance->Get();
    if (!piece || !building || !system || system->hint == shownHint) return;
    shownHint = system->hint;
    SetActive(Ref(building->FindChild("Hint")), !shownHint.empty());
    if (!shownHint.empty()) ShowTranslation(FindPart<TextBox>(building.Get(), "Hint/Words"), shownHint);
}

void IslandHud::ShowInteraction() {
    auto hasHint = shownPiece && !shownHint.empty();  // in its place
    auto deed = hasHint ? "" : Deed();
    if (deed == shownDeed) return;
    shownDeed = std::move(deed);
    SetActive(interaction, !shownDeed.empty());
    if (!shownDeed.empty()) ShowText(FindPart<TextBox>(interaction.Get(), "Words"), shownDeed);
}

void RegisterIslandHud(TypeRegistry& types) { AddComponent<IslandHud>(types, "Game.IslandHud"); }

}  // namespace Game
