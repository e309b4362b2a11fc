/*
 * Sells weapons and records which of them the player owns and carries. The bought and equipped
 * flags are in storage, while static copies of the equipped weapons remain readable without going
 * through the window. ShowTab() builds the entries from `items`, and UpdateView() redraws them
 * along with the pictures and attention icons. Buying leads straight to equipping. Initialize()
 * prepares the starting weapon and subscribes to changes of the balances, which may turn the
 * attention icons on.
 */
#include "game/shell/stores/GunStoreWindow.h"

#include <algorithm>

#include "game/base/IAdvertisements.h"
#include "game/base/PlaySound.h"
#include "game/base/Rounding.h"
#include "game/base/Show.h"
#include "game/money/Balances.h"
#include "game/shell/stores/StoreWindow.h"
#include "game/shell/stores/UIWeaponItem.h"
#include "platform/storage/Storage.h"

namespace Game {

using WeaponParameters = GunStoreWindow::WeaponParameters;

void WeaponParameters::Describe(TypeBuilder<WeaponParameters>& type) {
    type.Field<&WeaponParameters::name>()
        .Field<&WeaponParameters::useRedDiamonds>()
        .Field<&WeaponParameters::price>()
        .Field<&WeaponParameters::description>()
        .Field<&WeaponParameters::icon>()
        .Field<&WeaponParameters::accuracy>()
        .Field<&WeaponParameters::damage>()
        .Field<&WeaponParameters::isMelee>()
        .Field<&WeaponParameters::isGun>()
        .Field<&WeaponParameters::inaccessible>();
}

// The weapon's name is part of the storage key, so renaming a weapon would lose its purchase.
// Objects with the same name share their flags. The setters can be const because they write to
// storage and not to the object.
bool WeaponParameters::IsBought() const { return StoredFlag("Bought" + name, FlagForm::Five); }
void WeaponParameters::SetBought(bool value) const { StoredFlag("Bought" + name, FlagForm::Five) = value; }
bool WeaponParameters::IsEquipped() const { return StoredFlag("Equipped" + name, FlagForm::Five); }
void WeaponParameters::SetEquipped(bool value) const {
    StoredFlag("Equipped" + name, FlagForm::Five) = value;
}

// The multiplier applies before rounding. With a multiplier of 0.5, a money price of 500 becomes
// 250, a multiple of the default step 50. Red diamonds use step 1, because a step of 50 would
// distort small prices.
int32_t WeaponParameters::GetPrice(int32_t roundTo) const {
    auto step = static_cast<float>(useRedDiamonds ? 1 : roundTo);
    return WholePart(RoundTo(PriceMultiplier * static_cast<float>(price), step));
}

void GunStoreWindow::Describe(TypeBuilder<GunStoreWindow>& type) {
    type.Field<&GunStoreWindow::moneyPriceCurve>()
        .Field<&GunStoreWindow::showResourcesHud>()
        .Field<&GunStoreWindow::attentionIcons>()
        .Field<&GunStoreWindow::items>()
        .Field<&GunStoreWindow::uiItemTemplate>()
        .Field<&GunStoreWindow::content>()
        .Field<&GunStoreWindow::currentWeaponImages>()
        .Field<&GunStoreWindow::tabs>()
        .Field<&GunStoreWindow::currentTab>()
        .Field<&GunStoreWindow::allWeapons>()
        .Method("ShowTab", &GunStoreWindow::ShowTab)
        .Method("SetPrices", &GunStoreWindow::SetPrices);
}

bool GunStoreWindow::IsListed(const WeaponParameters& weapon) const {
    // This comes first, so that even allWeapons doesn't list such a weapon.
    if (weapon.inaccessible) return false;
    return allWeapons || (currentTab == GunTab && weapon.isGun) || (currentTab == MeleeTab && weapon.isMelee);
}

// Rebuilds the list from scratch, also when the tab stays the same.
void GunStoreWindow::ShowTab(int32_t tab) {
    currentTab = tab;
    SetOneActive(tabs, tab);
    for (auto& item : uiItems) {
        if (!item) continue;
        // Destroy() takes effect only at the end of the frame. Until then, an active item would take up room.
        item->Owner().SetActive(false);
        item->Owner().Destroy();
    }
    uiItems.clear();
    for (auto& weapon : items) {
        if (!uiItemTemplate || !IsListed(weapon)) continue;
        auto item = CopyEntry(uiItemTemplate, content);
        uiItems.push_back(item);
        // The entry gets its weapon while it is still to be activated, and before UpdateView()
        // below redraws it.
        item->SetData(weapon);
        item->Owner().SetActive(true);
    }
    UpdateView();
}

void GunStoreWindow::UpdateView() {
    for (auto& item : uiItems) {
        if (item) item->UpdateView();
    }
    // The picture comes from the remembered copy, so that copy has to be renewed before this
    // method is called.
    auto icon = *EquipedMeleeWeapon ? (*EquipedMeleeWeapon)->icon : nullptr;
    for (auto& image : currentWeaponImages) ShowPicture(image, icon);
    UpdateAttentionIcons();
}

// The pointer leads into `items` and is valid only as long as that list isn't changed.
const WeaponParameters* GunStoreWindow::GetEquipedWeapon() const {
    auto found = std::ranges::find_if(items, &WeaponParameters::IsEquipped);
    return found == items.end() ? nullptr : &*found;
}

// Stores a copy, because the static place can outlive the window and its `items`. A null weapon
// empties the place.
void GunStoreWindow::Remember(Static<std::shared_ptr<const WeaponParameters>>& place,
                              const WeaponParameters* weapon) {
    place = weapon ? std::make_shared<const WeaponParameters>(*weapon) : nullptr;
}

void GunStoreWindow::TryBuyWeapon(UIWeaponItem& item) {
    auto& weapon = item.WeaponParameters;
    auto& balance = weapon.useRedDiamonds ? Balances::RedDiamondsAmount : Balances::MoneyAmount;
    if (weapon.IsBought()) return;                // the button was pressed twice
    Storage::Batch purchase(Storage::Current());  // save payment and purchase together
    // GetPrice() is the same rounded price that CanBuySomething() compares, so the attention icons
    // and the payment agree.
    if (balance.TrySpend(weapon.GetPrice())) {
        weapon.SetBought(true);
        TryEquipWeapon(item);
    } else {
        StoreWindow::Open();
    }
    UpdateView();
}

void GunStoreWindow::TryEquipWeapon(UIWeaponItem& item) {
    auto& weapon = item.WeaponParameters;
    // Puts away all weapons of the same kind, so that one gun and one melee weapon can be carried
    // side by side. The loop also clears the flag of the chosen weapon, which is why that is set
    // only afterwards.
    for (auto& other : items) {
        if ((other.isGun && weapon.isGun) || (other.isMelee && weapon.isMelee)) other.SetEquipped(false);
    }
    weapon.SetEquipped(true);
    // The gun is tested first: a weapon with both flags is remembered as a gun only.
    if (weapon.isGun) {
        EquipedGunName = weapon.name;
        Remember(EquipedGunWeapon, &weapon);
    } else if (weapon.isMelee) {
        EquipedMeleeWeaponName = weapon.name;
        Remember(EquipedMeleeWeapon, GetEquipedWeapon());
    }
    UpdateView();
    PlaySound("taking_weapon");
}

bool GunStoreWindow::CanBuySomething() const {
    // Both balances are read once for the whole search. Having exactly the price is enough.
    int32_t money = Balances::MoneyAmount, diamonds = Balances::RedDiamondsAmount;
    return std::ranges::any_of(items, [&](const WeaponParameters& weapon) {
        return (weapon.useRedDiamonds ? diamonds : money) >= weapon.GetPrice() && !weapon.IsBought();
    });
}

void GunStoreWindow::TryShowAttentionIcons() {
    Dot.LookUp([this] { return CanBuySomething(); });
    UpdateAttentionIcons();
}

void GunStoreWindow::SetPrices() {
    for (size_t i = 0; i < items.size(); ++i) {
        // The index counts all items, including those for red diamonds, whose own price is kept.
        // If item 0 costs diamonds, item 1 still takes its price from the curve at 1.
        if (!items[i].useRedDiamonds)
            items[i].price = WholePart(RoundTo(moneyPriceCurve.At(static_cast<float>(i)), 50));
    }
}

void GunStoreWindow::Initialize() {
    auto weapon = GetEquipedWeapon();
    // If nothing is equipped, as at the first start, the player gets the first weapon in the list
    // for free. It is marked as bought too, so that the store doesn't offer it for sale.
    if (!weapon && !items.empty()) {
        weapon = &items.front();
        weapon->SetEquipped(true);
        weapon->SetBought(true);
    }
    Remember(EquipedMeleeWeapon, weapon);
    UpdateView();
    StandardWindow::Initialize();
    Instance = this;
    GameState::gunStore = this;
    balances = Balances::OnResourcesSet.Add(this, &GunStoreWindow::TryShowAttentionIcons);
}

void GunStoreWindow::OnWillShow() {
    ShowTab(currentTab);
    // Opening the store counts as having seen the hint. ShowTab() has already updated the icons
    // with the old value, so UpdateView() has to run again.
    Dot.ShowAttentionIcons = false;
    UpdateView();
    StandardWindow::OnWillShow();
    AdBreaks::ResetInterval();
}

void RegisterGunStoreWindow(TypeRegistry& types) {
    types.Add<WeaponParameters>("Game.GunStoreWindow+WeaponParameters");
    AddComponent<GunStoreWindow, Veltrane::UI::StandardWindow>(types, "Game.GunStoreWindow");
}

}  // namespace Game
