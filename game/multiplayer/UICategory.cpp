#include "game/multiplayer/UICategory.h"

#include "game/base/Show.h"
#include "game/master/Packets.h"
#include "game/multiplayer/Instance.h"
#include "platform/canvas/Image.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void UICategory::Describe(TypeBuilder<UICategory>& type) {
    type.Field<&UICategory::_categoryOptionTemplate>()
        .Field<&UICategory::_categoryItemTemplate>()
        .Field<&UICategory::_content>()
        .Field<&UICategory::_itemContent>()
        .Field<&UICategory::_color>()
        .Field<&UICategory::_selectedColor>()
        .Field<&UICategory::headerText>()
        .Field<&UICategory::returnButton>()
        .Method("SelectOption", &UICategory::SelectOption)
        .Method("ClearOptions", &UICategory::ClearOptions);
}

SceneObject* UICategory::Add(const std::string& name, const Ref<SceneObject>& original,
                             const Ref<SceneObject>& parent, bool isItem) {
    if (!original || _options.contains(name)) return nullptr;
    auto entry = World().Copy(*original, parent.Get());
    _options[name] = {entry, isItem};
    if (auto button = entry->Find<Button>()) button->Clicked.Add([this, name] { SelectOption(name); });
    ShowText(FindPart<TextBox>(entry, "Name"), name);
    entry->SetActive(true);
    return entry;
}

void UICategory::AddOption(const MasterServer::InstanceInfo& instance) {
    auto entry = Add(instance.uniqueName, _categoryOptionTemplate, _content, false);
    if (!entry) return;
    ShowText(FindPart<TextBox>(entry, "Count"), std::to_string(instance.numberOfPlayers) + "/" +
                                                    std::to_string(Instance::MaxNumOfPlayersPerInstance));
    ShowText(FindPart<TextBox>(entry, "Ping"), std::to_string(instance.ping));
}

void UICategory::AddOption(const PlaceableSO& placeable) {
    auto entry =
        Add(placeable.uniqueName, _categoryItemTemplate, _itemContent ? _itemContent : _content, true);
    if (entry) ShowPiece(*entry, placeable.uniqueName, placeable.sprite);
}

void UICategory::AddOption(const PlaceableSO::Category& category) {
    auto entry = Add(category.name, _categoryOptionTemplate, _content, false);
    auto sample = category.Sample();
    if (entry) ShowPiece(*entry, category.name, sample ? sample->sprite : nullptr);
}

void UICategory::ShowPiece(SceneObject& entry, const std::string& name,
                           const std::shared_ptr<Picture>& picture) {
    ShowTranslation(FindPart<TextBox>(&entry, "Name"), "piece/" + name);
    ShowPicture(FindPart<Image>(&entry, "Picture"), picture);
}

void UICategory::ClearOptions() {
    for (auto& [name, option] : _options) {
        if (option.gO) option.gO->Destroy();
    }
    _options.clear();
}

void UICategory::SelectOption(const std::string& name) {
    auto chosen = _options.find(name);
    auto isKnown = chosen != _options.end();
    if (!name.empty() && (!isKnown || chosen->second.item))
        return onItemSelect.Raise(isKnown ? PlaceableSO::GetPlaceableSO(name) : nullptr);
    for (auto& [each, option] : _options) {
        auto image = option.gO ? option.gO->Find<Image>() : nullptr;
        if (image) image->SetColor(each == name ? _selectedColor : _color);
    }
    if (isKnown) onOptionSelect.Raise(name);
}

void RegisterUICategory(TypeRegistry& types) { AddComponent<UICategory>(types, "Game.UICategory"); }

}  // namespace Game
