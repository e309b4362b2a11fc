#include "game/multiplayer/BSystemUI.h"

#include "game/base/LocalizeString.h"
#include "game/base/Show.h"
#include "game/multiplayer/BSystem.h"
#include "game/multiplayer/IslandPlayer.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/TypeSource.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

void BSystemUI::Describe(TypeBuilder<BSystemUI>& type) {
    type.Field<&BSystemUI::_uICategory>()
        .Field<&BSystemUI::_clearPlaceableButton>()
        .Field<&BSystemUI::_resetUIButton>()
        .Field<&BSystemUI::_catPos>()
        .Field<&BSystemUI::chosen>()
        .Method("ResetUI", &BSystemUI::ResetUI)
        .Method("SetActive", &BSystemUI::SetActive)
        .Method("LoadDefault", &BSystemUI::LoadDefault)
        .Method("OnOptionSelect", &BSystemUI::OnOptionSelect)
        .Method("OnItemSelect",
                [](BSystemUI& menu, const std::string& uniqueName) {
                    menu.OnItemSelect(PlaceableSO::GetPlaceableSO(uniqueName));
                })
        .Method("PathReturn", &BSystemUI::PathReturn);
}

void BSystemUI::OnCreate() {
    if (*Instance) throw NotSupportedError("Instance");
    Instance = this;
    BSystem::OnCurrentPlaceableSOChangedAction.Add(this, &BSystemUI::ShowChosen);
    if (_clearPlaceableButton) {
        _clearPlaceableButton->Clicked.Add([] {
            BSystem::Choose(nullptr);
            // The host still has a piece that the player took back, if it has refused to build it elsewhere.
            if (auto player = IslandPlayer::Local->Get()) player->GiveUp();
        });
    }
    if (_resetUIButton) _resetUIButton->Clicked.Add([this] { ResetUI(); });
    if (!_uICategory) return;
    _uICategory->onOptionSelect.Add([this](const std::string& name) { OnOptionSelect(name); });
    _uICategory->onItemSelect.Add([this](const PlaceableSO* placeable) { OnItemSelect(placeable); });
    if (auto& back = _uICategory->returnButton) back->Clicked.Add([this] { PathReturn(); });
    LoadDefault();
    ShowChosen();
}

void BSystemUI::SetActive(bool active) {
    if (Core::UI) active ? Core::UI->ShowWindow("Build") : Core::UI->HideWindow("Build");
}

void BSystemUI::LoadDefault() {
    _currentCategoryPath->clear();
    if (!_uICategory) return;
    _uICategory->ClearOptions();
    PlaceableSO::LoadOnce();
    for (auto& category : *PlaceableSO::globalCategories) _uICategory->AddOption(category);
    ShowTranslation(_uICategory->headerText, "friends/choose_category");
    ShowReturn(false);
}

void BSystemUI::ShowReturn(bool isThere) {
    constexpr float Margin = 20, BesideKey = 200;
    Game::SetActive(_uICategory->returnButton, isThere);
    if (!_uICategory->headerText) return;
    auto& header = Rectangle::Of(_uICategory->headerText->Owner());
    header.SetOffsets({isThere ? BesideKey : Margin, header.LowerOffset().y}, header.UpperOffset());
}

/// Opens a category below the current one. With an empty name it shows the current one again.
void BSystemUI::OnOptionSelect(const std::string& name) {
    auto& path = *_currentCategoryPath;
    if (!name.empty()) path += (path.empty() ? "" : "/") + name;
    auto category = PlaceableSO::GetCategory(path);
    if (!category || !_uICategory) return LoadDefault();
    _uICategory->ClearOptions();
    for (auto& below : category->subcategories) _uICategory->AddOption(below);
    for (auto placeable : category->placeableSOs) _uICategory->AddOption(*placeable);
    std::string words[] = {LocalizeString::GetLocalize("piece/" + category->name, category->name)};
    ShowText(
        _uICategory->headerText,
        LocalizeString::GetStringFormat("friends/category", "{0} <color=#27ae60>(Category)</color>", words));
    ShowReturn(true);
}

void BSystemUI::PathReturn() {
    auto& path = *_currentCategoryPath;
    auto last = path.rfind('/');
    if (last == std::string::npos) return LoadDefault();
    path.resize(last);
    OnOptionSelect("");
}

/// Chooses a piece, and closes the menu so that the player can place it.
void BSystemUI::OnItemSelect(const PlaceableSO* placeable) {
    BSystem::Choose(placeable);
    SetActive(false);
}

void BSystemUI::ResetUI() {
    if (_uICategory) Rectangle::Of(_uICategory->Owner()).SetAnchoredPosition(_catPos);
}

void BSystemUI::ShowChosen() {
    auto placeable = *BSystem::currentPlaceableSO;
    Game::SetActive(chosen, placeable != nullptr);
    Game::SetActive(_clearPlaceableButton, placeable != nullptr);
    if (placeable && chosen) UICategory::ShowPiece(*chosen, placeable->uniqueName, placeable->sprite);
}

void RegisterBSystemUI(TypeRegistry& types) { AddComponent<BSystemUI>(types, "Game.BSystemUI"); }

}  // namespace Game
