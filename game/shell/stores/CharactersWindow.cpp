/*
 * Runs the window where characters are bought and chosen, the tiles in it, and the choice at the
 * first start. What is unlocked and who is played is asked from CharactersController each time;
 * the window itself keeps currentPanel, which serves both as index of the visible panel and as the
 * character's id for the controller. Changing the panel goes through ShowSubPanel(), which hands
 * data to the tiles and then refreshes all that depends on ownership. The buttons change the
 * controller's state and must call UpdateView() themselves, because nothing here listens for such
 * changes.
 */
#include "game/shell/stores/CharactersWindow.h"

#include "game/base/FindWindow.h"
#include "game/base/PlaySound.h"
#include "game/base/Show.h"
#include "game/money/Balances.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/stores/StoreWindow.h"
#include "game/world/people/Player.h"
#include "platform/storage/Storage.h"

namespace Game {

void CharactersWindow::Describe(TypeBuilder<CharactersWindow>& type) {
    type.Field<&CharactersWindow::unlockButton>()
        .Field<&CharactersWindow::chooseButton>()
        .Field<&CharactersWindow::inUseContent>()
        .Field<&CharactersWindow::ownedContent>()
        .Field<&CharactersWindow::moneyContent>()
        .Field<&CharactersWindow::redDiamondContent>()
        .Field<&CharactersWindow::moenyPriceLabel>()
        .Field<&CharactersWindow::redDiamondPriceLabel>()
        .Field<&CharactersWindow::panels>()
        .Field<&CharactersWindow::currentPanel>()
        .Field<&CharactersWindow::characterElements>()
        .Method("Show", static_cast<void (CharactersWindow::*)(std::string_view)>(&CharactersWindow::Show))
        .Method("ShowPlayed", &CharactersWindow::ShowPlayed)
        .Method("ShowSubPanel", &CharactersWindow::ShowSubPanel)
        .Method("UnlockCharacterButton", &CharactersWindow::UnlockCharacterButton)
        .Method("ChooseCharacterButton", &CharactersWindow::ChooseCharacterButton);
}

// Refreshes the panel on opening, so that changes made while the window was hidden show up.
void CharactersWindow::OnWillShow() {
    StandardWindow::OnWillShow();
    ShowSubPanel(currentPanel);
}

// SetData() has to run before UpdateView(): it sets isSelected, which the tiles read when they
// redraw.
void CharactersWindow::ShowSubPanel(int32_t index) {
    currentPanel = index;
    SetOneActive(panels, index);
    SetData();
    UpdateView();
}

// Panels are found by the name of their object. If none matches, currentPanel stays as it was and
// the window opens there.
void CharactersWindow::Show(std::string_view characterName) {
    for (size_t i = 0; i < panels.size(); ++i) {
        if (panels[i] && panels[i]->Name() == characterName) ShowSubPanel(static_cast<int32_t>(i));
    }
    Show();
}

void CharactersWindow::ShowPlayed() {
    currentPanel = CharactersController::ChoosedCharacter;
    Show();
}

void CharactersWindow::SetData() {
    auto characters = CharactersController::Ins->Get();
    if (!characters) return;
    // The index of a tile is also the id of its character. A gap in the list or an id without
    // parameters is skipped.
    for (size_t i = 0; i < characterElements.size(); ++i) {
        auto parameters = characters->GetCharacterParameters(static_cast<int32_t>(i));
        if (characterElements[i] && parameters) characterElements[i]->SetData(*parameters);
    }
    // The mark goes by the position in this search result, not by the tile's character, so the
    // tiles must be found in the order of the panels. With currentPanel 2, the third tile found is
    // marked. The tiles were already redrawn above with their old mark; the window's UpdateView()
    // corrects that.
    auto elements = Owner().FindAllBelow<UICharacterElement>(true);
    for (size_t i = 0; i < elements.size(); ++i)
        elements[i]->isSelected = static_cast<int32_t>(i) == currentPanel;
}

void CharactersWindow::UpdateView() {
    auto characters = CharactersController::Ins->Get();
    auto character = characters ? characters->GetCharacterParameters(currentPanel) : nullptr;
    // Without a character for this index, the window keeps its last look.
    if (!character) return;
    auto isUnlocked = character->IsUnlocked(), isUsed = character->IsUsed();
    auto& price = character->priceItem;
    // Exactly one of unlockButton, chooseButton and inUseContent is active. For example, a
    // character that is owned but not played shows chooseButton together with ownedContent.
    SetActive(unlockButton, !isUnlocked);
    SetActive(chooseButton, isUnlocked && !isUsed);
    SetActive(inUseContent, isUnlocked && isUsed);
    SetActive(ownedContent, isUnlocked);
    SetActive(redDiamondContent, !isUnlocked && price.priceType == PriceType::RedDiamonds);
    SetActive(moneyContent, !isUnlocked && price.priceType == PriceType::Money);
    for (auto element : Owner().FindAllBelow<UICharacterElement>(true)) element->UpdateView();
    // Both labels get the same amount, since at most one of the two price contents is active.
    ShowNumber(redDiamondPriceLabel, price.amount);
    ShowNumber(moenyPriceLabel, price.amount);
}

void CharactersWindow::UnlockCharacterButton() {
    auto characters = CharactersController::Ins->Get();
    auto character = characters ? characters->GetCharacterParameters(currentPanel) : nullptr;
    // A second press after the purchase ends here, so that nobody pays twice.
    if (!character || character->IsUnlocked()) return;
    Storage::Batch purchase(Storage::Current());  // save payment and purchase together
    if (Balances::TrySpend(character->priceItem)) {
        characters->UnlockCharacter(currentPanel);
        // A bought character is also played at once, without a press on chooseButton.
        characters->SelectCharacter(currentPanel);
        PlaySound("buy_inapp");
    } else {
        StoreWindow::Open();
    }
    UpdateView();
}

void CharactersWindow::ChooseCharacterButton() {
    if (Core::UI) Core::UI->HideWindow(WindowKey);
    if (auto characters = CharactersController::Ins->Get()) characters->SelectCharacter(currentPanel);
    UpdateView();
}

void UICharacterElement::Describe(TypeBuilder<UICharacterElement>& type) {
    type.Field<&UICharacterElement::icon>()
        .Field<&UICharacterElement::ownedContent>()
        .Field<&UICharacterElement::in_useContent>()
        .Field<&UICharacterElement::inappContent>()
        .Field<&UICharacterElement::selectedContent>();
}

// Keeps only the id. Each redraw asks the controller again, so the tile can't show outdated
// parameters.
void UICharacterElement::SetData(const CharactersController::CharactersParameters& parameters) {
    character = parameters.id;
    UpdateView();
}

void UICharacterElement::UpdateView() {
    auto characters = CharactersController::Ins->Get();
    auto parameters = characters ? characters->GetCharacterParameters(character) : nullptr;
    if (!parameters) return;
    auto face = parameters->faceImage ? parameters->faceImage->Find<Image>() : nullptr;
    // Without a face picture, the icon keeps what it showed before.
    if (face) ShowPicture(icon, face->Shown());
    auto isUnlocked = parameters->IsUnlocked(), isUsed = parameters->IsUsed();
    // One of the first three groups is active: owned, in use or still for sale. The selection mark
    // is independent of them, so a locked character can be marked too.
    SetAllActive(ownedContent, isUnlocked && !isUsed);
    SetAllActive(in_useContent, isUnlocked && isUsed);
    SetAllActive(inappContent, !isUnlocked);
    SetAllActive(selectedContent, isSelected);
}

void ChooseCharacterWindow::Describe(TypeBuilder<ChooseCharacterWindow>& type) {
    type.Field<&ChooseCharacterWindow::players>().Method("ChooseCharacterButton",
                                                         &ChooseCharacterWindow::ChooseCharacterButton);
}

// Listeners of OnCharacterSelected run last, when the first start is already recorded as done and
// the controller has been told of the choice.
void ChooseCharacterWindow::ChooseCharacterButton(int32_t index) {
    IsFirstShow = false;
    if (auto gameplay = FindWindow<GameplayWindow>()) gameplay->Show();
    if (auto characters = CharactersController::Ins->Get()) characters->SelectCharacter(index);
    OnCharacterSelected.Raise(index);
}

void RegisterCharactersWindow(TypeRegistry& types) {
    AddComponent<CharactersWindow, Veltrane::UI::StandardWindow>(types, "Game.CharactersWindow");
    AddComponent<UICharacterElement>(types, "Game.UICharacterElement");
    AddComponent<ChooseCharacterWindow, Veltrane::UI::StandardWindow>(types, "Game.ChooseCharacterWindow");
}

}  // namespace Game
