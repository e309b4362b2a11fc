#include "game/multiplayer/UIPlayerInventory.h"

#include <algorithm>
#include <charconv>

#include "game/base/LocalizeString.h"
#include "game/base/Show.h"
#include "game/multiplayer/IslandPlayer.h"
#include "platform/core/TypeSource.h"

namespace Game {
namespace {

int32_t NumberOf(const std::string& name) {
    int32_t number = -1;
    auto end = name.data() + name.size();
    auto [stop, error] = std::from_chars(name.data(), end, number);
    return error == std::errc() && stop == end && number >= 0 ? number : -1;
}

template <class T>
T* In(const Ref<SceneObject>& slot, std::string_view part) {
    auto object = slot ? slot->FindChild(part) : nullptr;
    return object ? object->Find<T>() : nullptr;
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
    } else if (!event.over) {
        OnDragAndClearAction.Raise(Index());
    }
}

void UIDragAndDrop::Clear() {
    if (auto copy = _currentGO->Get()) copy->Destroy();
    _currentGO = WeakRef<SceneObject>();
}

void UIPlayerInventory::Describe(TypeBuilder<UIPlayerInventory>& type) {
    type.Field<&UIPlayerInventory::groups>()
        .Field<&UIPlayerInventory::nameText>()
        .Field<&UIPlayerInventory::tooltipText>()
        .Field<&UIPlayerInventory::dropButton>();
}

void UIPlayerInventory::OnCreate() {
    for (auto& group : groups) {
        if (!group) continue;
        for (auto object : group->Children()) {
            auto index = NumberOf(object->Name());
            if (index < 0) continue;
            slots.push_back({index, object});
            auto drag = object->Add<UIDragAndDrop>();
            drag->_template = object->FindChild("Picture");
            if (auto button = object->Find<Button>()) button->Clicked.Add([this, index] { Choose(index); });
        }
    }
    drags.emplace_back(UIDragAndDrop::OnDragAndDropAction.Add([](int32_t from, int32_t to) {
        if (auto player = IslandPlayer::Local->Get()) player->Move(from, to);
    }));
    drags.emplace_back(UIDragAndDrop::OnDragAndClearAction.Add([](int32_t slot) {
        if (auto player = IslandPlayer::Local->Get()) player->Drop(slot);
    }));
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
    auto picture = In<Image>(slot.object, "Picture");
    Game::SetActive(Ref(picture), item != nullptr);
    if (item) ShowPicture(picture, item->sprite);
    ShowText(In<TextBox>(slot.object, "Amount"), amount > 1 ? std::to_string(amount) : "");
    auto color = item ? ConfigurationSO::Instance().ColorOf(item->rarity) : Color{0, 0, 0, 0};
    if (auto rarity = In<Image>(slot.object, "Rarity")) rarity->SetColor(color);
    if (slot.index == chosen) Choose(chosen);
}

void UIPlayerInventory::Choose(int32_t index) {
    auto held = Find(index);
    auto item = held ? held->itemSO() : nullptr;
    chosen = item ? index : -1;
    Game::SetActive(dropButton, item != nullptr);
    ShowText(nameText, item ? LocalizeString::GetLocalize("item/" + item->uniqueName, item->uniqueName) : "");
    if (!item) return ShowText(tooltipText, "");
    auto text = held->item.Fill(LocalizeString::GetLocalize(item->tooltipText, item->tooltipText));
    ShowText(tooltipText, Replaced(text, "{AMOUNT}", std::to_string(held->amount)));
}

void RegisterUIPlayerInventory(TypeRegistry& types) {
    AddComponent<UIDragAndDrop>(types, "Game.UIDragAndDrop");
    AddComponent<UIPlayerInventory>(types, "Game.UIPlayerInventory");
}

}  // namespace Game
