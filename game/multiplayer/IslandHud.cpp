#include "game/multiplayer/IslandHud.h"

#include <utility>

#include "game/base/LocalizeString.h"
#include "game/base/Show.h"
#include "game/multiplayer/BSystem.h"
#include "game/multiplayer/IslandBoat.h"
#include "game/multiplayer/IslandPlayer.h"
#include "game/multiplayer/SlotMachineManager.h"
#include "game/multiplayer/TPCameraController.h"
#include "game/multiplayer/UICategory.h"
#include "game/world/controls/DesktopInput.h"
#include "platform/canvas/InputNames.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

IslandHud::Deed IslandHud::Offered() {
    if (TPCameraController::IsBusy()) return Deed::None;
    if (SlotMachineManager::InReach()) return Deed::Play;
    auto player = IslandPlayer::Local->Get();
    auto drop = player ? player->InReach() : nullptr;
    if (drop && drop->item.itemSO()) return Deed::PickUp;
    if (*BSystem::_editTarget) return Deed::TakeBack;
    return *IslandBoat::InReach ? Deed::Leave : Deed::None;
}

std::string IslandHud::WordsFor(Deed deed) {
    if (deed == Deed::None) return {};
    if (deed == Deed::Play) return LocalizeString::GetLocalizeOrKey("friends/play_here");
    if (deed == Deed::TakeBack) return LocalizeString::GetLocalizeOrKey("friends/take_back");
    if (deed == Deed::Leave) return LocalizeString::GetLocalizeOrKey("friends/to_city");
    auto& drop = *IslandPlayer::Local->Get()->InReach();
    auto& item = *drop.item.itemSO();
    auto name = LocalizeString::GetLocalize("item/" + item.uniqueName, item.uniqueName);
    if (drop.amount > 1) name += " (" + std::to_string(drop.amount) + ")";
    return Replaced(LocalizeString::GetLocalizeOrKey("friends/pick_up"), "{0}", name);
}

void IslandHud::Interact() {
    switch (Offered()) {
        case Deed::None:
            return;
        case Deed::Play:
            return SlotMachineManager::InReach()->TakeSeat();
        case Deed::PickUp:
            return IslandPlayer::Local->Get()->PickUp();
        case Deed::Leave:
            return IslandBoat::InReach->Get()->Leave();
        case Deed::TakeBack:
            return BSystem::TakeBack();
    }
}

void IslandHud::Describe(TypeBuilder<IslandHud>& type) {
    type.Field<&IslandHud::building>()
        .Field<&IslandHud::interaction>()
        .Field<&IslandHud::sight>()
        .Field<&IslandHud::otherwise>()
        .Method("Place", &IslandHud::Place)
        .Method("Turn", &IslandHud::Turn)
        .Method("LetGo", &IslandHud::LetGo)
        .Method("Interact", &IslandHud::Interact);
}

void IslandHud::Place() {
    if (auto system = BSystem::Instance->Get()) system->Place();
}

void IslandHud::Turn() { BSystem::Rotate(); }

void IslandHud::LetGo() { BSystem::LetGo(); }

void IslandHud::OnFrame() {
    if (Core::UI && DesktopInput::WentDown(Key::B)) {
        auto bag = Core::UI->GetWindow("Inventory");
        if (bag && bag->IsVisible()) {
            bag->Hide();
        } else if (bag && !TPCameraController::IsBusy()) {
            bag->Show();
        }
    }
    auto isBusy = TPCameraController::IsBusy();
    // If a menu was open until now, the back key has closed it, and must not cancel building as well.
    auto wasFree = !std::exchange(wasBusy, isBusy);
    if (wasFree && !isBusy && Input::Current().WentDown(Key::Back)) LetGo();
    if (offered == Deed::Leave && !isBusy && Input::Current().WentDown(Key::F)) Interact();
    ShowBuilding();
    ShowInteraction();
    SetActive(sight, !isBusy && (shownPiece || offered == Deed::TakeBack));
}

void IslandHud::ShowBuilding() {
    auto piece = *BSystem::currentPlaceableSO;
    if (std::exchange(shownPiece, piece) != piece) {
        SetActive(building, piece != nullptr);
        SetAllActive(otherwise, piece == nullptr);
        if (piece && building) UICategory::ShowPiece(*building, piece->uniqueName, piece->sprite);
    }
    auto system = BSystem::Instance->Get();
    if (!piece || !building || !system || system->hint == shownHint) return;
    shownHint = system->hint;
    SetActive(Ref(building->FindChild("Hint")), !shownHint.empty());
    if (!shownHint.empty()) ShowTranslation(FindPart<TextBox>(building.Get(), "Hint/Words"), shownHint);
}

void IslandHud::ShowInteraction() {
    auto hasHint = shownPiece && !shownHint.empty();  // while a hint is shown, no interaction is offered
    offered = hasHint ? Deed::None : Offered();
    auto words = WordsFor(offered);
    if (words == shownWords) return;
    shownWords = std::move(words);
    SetActive(interaction, offered != Deed::None);
    if (offered == Deed::None) return;
    ShowText(FindPart<TextBox>(interaction.Get(), "Words"), shownWords);
    auto key = offered == Deed::TakeBack ? Key::E
               : offered == Deed::Play   ? SlotMachineManager::InReach()->interactKey
                                         : Key::F;
    ShowText(FindPart<TextBox>(interaction.Get(), "Cap/Words"), NameOf(key));
}

void RegisterIslandHud(TypeRegistry& types) { AddComponent<IslandHud>(types, "Game.IslandHud"); }

}  // namespace Game
