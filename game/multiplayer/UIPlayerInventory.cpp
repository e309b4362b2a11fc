#include "game/multiplayer/UIPlayerInventory.h"

#include <algorithm>
#include <charconv>

#include "game/base/LocalizeString.h"
#include "game/base/Show.h"
#include "game/multiplayer/IslandPlayer.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/TypeSource.h"
#include "platform/resources/Resources.h"

namespace Game {
namespace {

int32_t NumberOf(const std::string& name) {
    int32_t number = -1;
    auto end = name.data() + name.size();
    auto [stop, error] = std::from_chars(name.data(), end, number);
    return error == std::errc() && stop == end && number >= 0 ? number : -1;
}

std::string NameOf(const ItemSO& item) {
    return LocalizeString::GetLocalize("item/" + item.uniqueName, item.uniqueName);
}

}  // namespace

void UIDragAndDrop::Describe(TypeBuilder<UIDragAndDrop>& type) {
    type.Field<&UIDragAndDrop::draggable>().Field<&UIDragAndDrop::_template>();
}

int32_t UIDragAndDrop::Index() const { return NumberOf(Owner().Name()); }

void UIDragAndDrop::OnDragBegin(PointerEvent& event) {
    if (!draggable || !_template || event.button != PointerButton::Primary) return;
    Clear();
    auto copy = World().Copy(*_template, Owner().Parent()->Parent());  // over all slots
    auto& rectangle = Rectangle::Of(*copy);
    rectangle.SetAnchors({0.5f, 0.5f});  // it no longer fills a slot
    rectangle.SetSize(Rectangle::Of(*_template).Size());
    copy->SetActive(true);
    _currentGO = copy;
    OnDrag(event);
}

void UIDragAndDrop::OnDrag(PointerEvent& event) {
    if (auto copy = _currentGO->Get()) copy->SetPosition({event.position.x, event.position.y, 0});
}

void UIDragAndDrop::OnDragEnd(PointerEvent& event) {
    if (!_currentGO->Get()) return;
    Clear();
    auto target = event.over ? event.over->FindUpward<UIDragAndDrop>() : nullptr;
    if (target == this) return;
    if (target) {
        OnDragAndDropAction.Raise(Index(), target->Index());
    } else if (!event.over || event.over->Name() == "Dim") {  // beside the window
        OnDragAndClearAction.Raise(Index());
    }
}

void UIDragAndDrop::Clear() {
    if (auto copy = _currentGO->Get()) copy->Destroy();
    _currentGO = WeakRef<SceneObject>();
}

void UITooltip::Describe(TypeBuilder<UITooltip>& type) {
    type.Field<&UITooltip::_tooltipTemplate>().Field<&UITooltip::_delay>().Field<&UITooltip::text>().Method(
        "CreateTooltip", &UITooltip::CreateTooltip);
}

void UITooltip::CreateTooltip() {
    if (text.empty() || !_tooltipTemplate) return;
    auto copy = World().Copy(*_tooltipTemplate, _tooltipTemplate->Parent());
    copy->SetPosition(Owner().Position());
    copy->SetActive(true);
    ShowText(copy->FindBelow<TextBox>(), text);
    _currentTooltipGO = copy;
}

void UITooltip::Clear() {
    CancelCalls("CreateTooltip");
    if (_currentTooltipGO) _currentTooltipGO->Destroy();
    _currentTooltipGO = nullptr;
}

void UIPlayerInventory::Describe(TypeBuilder<UIPlayerInventory>& type) {
    type.Field<&UIPlayerInventory::groups>()
        .Field<&UIPlayerInventory::nameText>()
        .Field<&UIPlayerInventory::tooltipText>()
        .Field<&UIPlayerInventory::dropButton>()
        .Field<&UIPlayerInventory::tooltipTemplate>();
}

void UIPlayerInventory::OnCreate() {
    usualFrame = Resources::Current().LoadPicture("UI/Frames/row");
    chosenFrame = Resources::Current().LoadPicture("UI/Frames/row_active");
    for (auto& group : groups) {
        if (!group) continue;
        for (auto object : group->Children()) {
            auto index = NumberOf(object->Name());
            if (index < 0) continue;
            slots.push_back({index, object});
            auto drag = object->Add<UIDragAndDrop>();
            drag->_template = object->FindChild("Picture");
            object->Add<UITooltip>()->_tooltipTemplate = tooltipTemplate;
            if (auto button = object->Find<Button>()) button->Clicked.Add([this, index] { Choose(index); });
        }
    }
    if (dropButton) {
        dropButton->Clicked.Add([this] {
            if (auto player = IslandPlayer::Local->Get()) player->Drop(chosen);
        });
    }
    Choose(-1);
}

const ItemSlot* UIPlayerInventory::Find(int32_t index) const {
    auto player = IslandPlayer::Local->Get();
    if (!player || !player->inventory || index < 0) return nullptr;
    auto& all = player->inventory->slots;
    return static_cast<size_t>(index) < all.size() ? &all[static_cast<size_t>(index)] : nullptr;
}

void UIPlayerInventory::OnFrame() {
    for (auto& slot : slots) Show(slot);
}

void UIPlayerInventory::Show(UISlot& slot) {
    auto held = Find(slot.index);
    auto amount = held ? held->amount : 0;
    auto hash = amount > 0 ? held->item.hash : 0;
    if (slot.shownAmount == amount && slot.shownHash == hash) return;
    slot.shownAmount = amount;
    slot.shownHash = hash;
    auto item = held ? held->itemSO() : nullptr;
    auto picture = FindPart<Image>(slot.object.Get(), "Picture");
    Game::SetActive(Ref(picture), item != nullptr);
    if (item) ShowPicture(picture, item->sprite);
    ShowText(FindPart<TextBox>(slot.object.Get(), "Amount"), amount > 1 ? std::to_string(amount) : "");
    auto color = item ? ConfigurationSO::Instance().ColorOf(item->rarity) : Color{0, 0, 0, 0};
    if (auto rarity = FindPart<Image>(slot.object.Get(), "Rarity")) rarity->SetColor(color);
    slot.object->Find<UITooltip>()->text = item ? NameOf(*item) : "";
    if (slot.index == chosen) Choose(chosen);
}

void UIPlayerInventory::Choose(int32_t index) {
    if (!nameText) return;
    auto held = Find(index);
    auto item = held ? held->itemSO() : nullptr;
    chosen = item ? index : -1;
    for (auto& slot : slots)
        ShowPicture(slot.object->Find<Image>(), slot.index == chosen ? chosenFrame : usualFrame);
    Game::SetActive(dropButton, item != nullptr);
    ShowText(nameText, item ? NameOf(*item) : "");
    if (!item) return ShowText(tooltipText, "");
    auto text = held->item.Fill(LocalizeString::GetLocalize(item->tooltipText, item->tooltipText));
    ShowText(tooltipText, Replaced(text, "{AMOUNT}", std::to_string(held->amount)));
}

void RegisterUIPlayerInventory(TypeRegistry& types) {
    AddComponent<UIDragAndDrop>(types, "Game.UIDragAndDrop");
    AddComponent<UITooltip>(types, "Game.UITooltip");
    AddComponent<UIPlayerInventory>(types, "Game.UIPlayerInventory");
}

}  // namespace Game
