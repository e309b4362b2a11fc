#include "game/multiplayer/UIPlayerInventory.h"

#include <algorithm>
#include <charconv>

#include "game/base/ComponentExtensions.h"
#include "game/base/LocalizeString.h"
#include "game/base/Show.h"
#include "game/multiplayer/IslandPlayer.h"
#include "game/multiplayer/ItemShop.h"
#include "platform/canvas/Canvas.h"
#include "platform/canvas/InputNames.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/TypeSource.h"
#include "platform/resources/Resources.h"

namespace Game {
namespace {

constexpr auto FirstOfBag = static_cast<int32_t>(Inventory::FirstOfBag);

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
    type.Field<&UIDragAndDrop::draggable>()
        .Field<&UIDragAndDrop::_button>()
        .Field<&UIDragAndDrop::_template>();
}

int32_t UIDragAndDrop::Index() const { return NumberOf(Owner().Name()); }

void UIDragAndDrop::OnDragBegin(PointerEvent& event) {
    if (!draggable || !_template || event.button != _button) return;
    Clear();
    // The copy becomes the canvas's last child, so that it is drawn above all windows.
    auto canvas = Owner().FindUpward<Canvas>();
    auto copy = World().Copy(*_template, canvas ? &canvas->Owner() : Owner().Parent());
    auto& rectangle = Rectangle::Of(*copy);
    rectangle.SetAnchors({0.5f, 0.5f});  // not stretched, unlike the original in its slot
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
    } else if (!event.over || event.over->Name() == "Dim") {  // outside the window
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

void UISlot::Describe(TypeBuilder<UISlot>& type) {
    type.Field<&UISlot::button>()
        .Field<&UISlot::uITooltip>()
        .Field<&UISlot::uIDragAndDrop>()
        .Field<&UISlot::image>()
        .Field<&UISlot::rarityImage>()
        .Field<&UISlot::rarityText>()
        .Field<&UISlot::amountContent>()
        .Field<&UISlot::cooldownIndicator>()
        .Field<&UISlot::amountText>();
}

void UIPlayerInventory::Describe(TypeBuilder<UIPlayerInventory>& type) {
    type.Field<&UIPlayerInventory::groups>()
        .Field<&UIPlayerInventory::nameText>()
        .Field<&UIPlayerInventory::tooltipText>()
        .Field<&UIPlayerInventory::dropButton>()
        .Field<&UIPlayerInventory::useButton>()
        .Field<&UIPlayerInventory::tooltipTemplate>();
}

void UIPlayerInventory::OnCreate() {
    usualFrame = Resources::Current().LoadPicture("UI/Frames/slot");
    chosenFrame = Resources::Current().LoadPicture("UI/Frames/row_active");
    for (auto& group : groups) {
        if (!group) continue;
        for (auto object : group->Children()) {
            if (auto index = NumberOf(object->Name()); index >= 0) Add(index, *object);
        }
    }
    if (dropButton) {
        dropButton->Clicked.Add([this] {
            if (auto player = IslandPlayer::Local->Get()) player->Drop(chosen);
        });
    }
    if (useButton) {
        useButton->Clicked.Add([this] {
            auto player = IslandPlayer::Local->Get();
            // Only the place for items of this kind accepts the item.
            for (int32_t place = 0; player && place < FirstOfBag; ++place) player->Move(chosen, place);
        });
    }
    Choose(-1);
}

void UIPlayerInventory::Add(int32_t index, SceneObject& object) {
    using Extensions = SceneObjectExtensions;
    auto& slot = *Extensions::GetOrAddComponent<UISlot>(object);
    if (!slot.button) slot.button = object.Find<Button>();
    if (!slot.image) slot.image = FindPart<Image>(&object, "Picture");
    if (!slot.rarityImage) slot.rarityImage = FindPart<Image>(&object, "Rarity");
    if (!slot.amountText) slot.amountText = FindPart<TextBox>(&object, "Amount");
    if (!slot.uIDragAndDrop) slot.uIDragAndDrop = Extensions::GetOrAddComponent<UIDragAndDrop>(object);
    if (!slot.uITooltip) slot.uITooltip = Extensions::GetOrAddComponent<UITooltip>(object);
    auto& dragged = slot.uIDragAndDrop->_template;
    if (!dragged && slot.image) dragged = &slot.image->Owner();
    if (!slot.uITooltip->_tooltipTemplate) slot.uITooltip->_tooltipTemplate = tooltipTemplate;
    if (slot.button) slot.button->Clicked.Add([this, index] { Choose(index); });
    places.push_back({index, &slot});
}

const ItemSlot* UIPlayerInventory::Find(int32_t index) const {
    auto player = IslandPlayer::Local->Get();
    if (!player || !player->inventory || index < 0) return nullptr;
    auto& all = player->inventory->slots;
    return static_cast<size_t>(index) < all.size() ? &all[static_cast<size_t>(index)] : nullptr;
}

void UIPlayerInventory::OnFrame() {
    for (auto& place : places) Show(place);
}

void UIPlayerInventory::Show(Place& place) {
    auto held = Find(place.index);
    auto amount = held ? held->amount : 0;
    auto hash = amount > 0 ? held->item.hash : 0;
    if (place.shownAmount == amount && place.shownHash == hash) return;
    place.shownAmount = amount;
    place.shownHash = hash;
    auto item = held ? held->itemSO() : nullptr;
    auto& slot = *place.slot;
    Game::SetActive(slot.image, item != nullptr);
    if (item) ShowPicture(slot.image, item->sprite);
    Game::SetActive(slot.amountContent, amount > 1);
    ShowText(slot.amountText, amount > 1 ? std::to_string(amount) : "");
    auto color = item ? ConfigurationSO::Instance().ColorOf(item->rarity) : Color{0, 0, 0, 0};
    if (slot.rarityImage) slot.rarityImage->SetColor(color);
    ShowText(slot.rarityText, item ? LocalizeString::GetLocalizeOrKey(RarityKey(*item)) : "");
    slot.uITooltip->text = item ? NameOf(*item) : "";
    if (place.index == chosen) Choose(chosen);
}

void UIPlayerInventory::Choose(int32_t index) {
    if (!nameText) return;
    auto held = Find(index);
    auto item = held ? held->itemSO() : nullptr;
    chosen = item ? index : -1;
    for (auto& place : places)
        ShowPicture(place.slot->Find<Image>(), place.index == chosen ? chosenFrame : usualFrame);
    Game::SetActive(dropButton, item != nullptr);
    Game::SetActive(useButton, chosen >= FirstOfBag);
    ShowText(nameText, item ? NameOf(*item) : "");
    if (!item) return ShowText(tooltipText, "");
    auto text = held->item.Fill(LocalizeString::GetLocalize(item->tooltipText, item->tooltipText));
    ShowText(tooltipText, Replaced(text, "{AMOUNT}", std::to_string(held->amount)));
}

void RegisterUIPlayerInventory(TypeRegistry& types) {
    AddComponent<UIDragAndDrop>(types, "Game.UIDragAndDrop");
    AddComponent<UITooltip>(types, "Game.UITooltip");
    AddComponent<UISlot>(types, "Game.UISlot");
    AddComponent<UIPlayerInventory>(types, "Game.UIPlayerInventory");
}

}  // namespace Game
