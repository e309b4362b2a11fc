#include "game/shell/stores/UIWeaponItem.h"

#include "game/base/FindWindow.h"
#include "game/base/PlaySound.h"
#include "game/base/Show.h"

namespace Game {
void UIWeaponItem::Describe(TypeBuilder<UIWeaponItem>& type) {
    type.Field<&UIWeaponItem::icon>()
        .Field<&UIWeaponItem::accuracyFill>()
        .Field<&UIWeaponItem::damageFill>()
        .Field<&UIWeaponItem::moneyIcon>()
        .Field<&UIWeaponItem::redDiamondIcon>()
        .Field<&UIWeaponItem::nameLabel>()
        .Field<&UIWeaponItem::priceLabel>()
        .Field<&UIWeaponItem::moneyPriceLabel>()
        .Field<&UIWeaponItem::redDiamondPriceLabel>()
        .Field<&UIWeaponItem::buyButton>()
        .Field<&UIWeaponItem::useButton>()
        .Field<&UIWeaponItem::ownedLabel>()
        .Field<&UIWeaponItem::inUseLabel>()
        .Field<&UIWeaponItem::priceContent>()
        .Method("BuyButton", &UIWeaponItem::BuyButton)
        .Method("UseButton", &UIWeaponItem::UseButton);
}

void UIWeaponItem::SetData(const GunStoreWindow::WeaponParameters& weapon) {
    WeaponParameters = weapon;
    price = weapon.GetPrice();
    ShowPicture(icon, weapon.icon);
    ShowTranslation(nameLabel, weapon.name);
    ShowShare(accuracyFill, weapon.accuracy);
    ShowShare(damageFill, weapon.damage);
    for (auto& label : {priceLabel, moneyPriceLabel, redDiamondPriceLabel}) ShowNumber(label, price);
    for (auto& label : {priceLabel, moneyPriceLabel}) SetActive(label, !weapon.useRedDiamonds);
    SetActive(redDiamondPriceLabel, weapon.useRedDiamonds);
    SetActive(moneyIcon, !weapon.useRedDiamonds);
    SetActive(redDiamondIcon, weapon.useRedDiamonds);
    UpdateView();
}

void UIWeaponItem::UpdateView() {
    auto isOwned = WeaponParameters.IsBought(), isEquipped = WeaponParameters.IsEquipped();
    SetActive(buyButton, !isOwned);
    SetActive(priceContent, !isOwned);
    SetActive(useButton, isOwned && !isEquipped);
    SetActive(ownedLabel, isOwned);
    SetActive(inUseLabel, isOwned && isEquipped);
}

void UIWeaponItem::BuyButton() {
    PlaySound("buy_inapp");
    if (auto store = FindWindow<GunStoreWindow>()) store->TryBuyWeapon(*this);
    UpdateView();
}

void UIWeaponItem::UseButton() {
    auto store = FindWindow<GunStoreWindow>();
    if (store) store->TryEquipWeapon(*this);
    UpdateView();
    if (store) store->Hide();
}

void RegisterUIWeaponItem(TypeRegistry& types) { AddComponent<UIWeaponItem>(types, "Game.UIWeaponItem"); }

}  // namespace Game
