#include "game/multiplayer/UICategory.h"

#include "game/base/Show.h"
#include "game/master/Packets.h"
#include "game/multiplayer/Instance.h"
#include "platform/canvas/Image.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

void ShowIn(SceneObject& entry, std::string_view part, const std::string& text) {
    auto object = entry.FindChild(part);
    auto label = object ? object->Find<TextBox>() : nullptr;
    if (label) label->SetText(text);
}

}  // namespace

void UICategory::Describe(TypeBuilder<UICategory>& type) {
    type.Field<&UICategory::_categoryOptionTemplate>()
        .Field<&UICategory::_categoryItemTemplate>()
        .Field<&UICategory::_content>()
        .Field<&UICategory::_itemContent>()
        .Field<&UICategory::_color>()
        .Field<&UICategory::_selectedColor>()
        .Field<&UICategory::headerText>()
        .Field<&UICategory::returnButton>()
        .Method("SelectOption", &UICategory::SelectOption);
}

SceneObject* UICategory::Add(const std::string& name, const Ref<SceneObject>& original,
                             const Ref<SceneObject>& parent, bool isItem) {
    if (!original || _options.contains(name)) return nullptr;
    auto entry = World().Copy(*original, parent.Get());
    _options[name] = {entry, isItem};
    if (auto button = entry->Find<Button>()) button->Clicked.Add([this, name] { SelectOption(name); });
    ShowIn(*entry, "Name", name);
    entry->SetActive(true);
    return entry;
}

void UICategory::AddOption(const MasterServer::InstanceInfo& instance) {
    auto entry = Add(instance.uniqueName, _categoryOptionTemplate, _content, false);
    if (!entry) return;
    ShowIn(*entry, "Count",
           std::to_string(instance.numberOfPlayers) + "/" +
               std::to_string(Instance::MaxNumOfPlayersPerInstance));
    ShowIn(*entry, "Ping", std::to_string(instance.ping));
}

void UICategory::ClearOptions() {
    for (auto& [name, option] : _options) {
        if (option.gO) option.gO->Destroy();
    }
    _options.clear();
}

void UICategory::SelectOption(const std::string& name) {
    auto chosen = _options.find(name);
    for (auto& [each, option] : _options) {
        auto image = option.gO ? option.gO->Find<Image>() : nullptr;
        if (image) image->SetColor(each == name ? _selectedColor : _color);
    }
    if (chosen != _options.end()) onOptionSelect.Raise(name);
}

void RegisterUICategory(TypeRegistry& types) { AddComponent<UICategory>(types, "Game.UICategory"); }

}  // namespace Game
