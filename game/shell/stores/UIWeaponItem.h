#pragma once

#include "game/shell/stores/GunStoreWindow.h"
#include "platform/canvas/TextBox.h"

namespace Game {

/// A weapon's entry in the GunStoreWindow.
class UIWeaponItem : public Component {
public:
    static void Describe(TypeBuilder<UIWeaponItem>& type);

    Ref<Image> icon, accuracyFill, damageFill, moneyIcon, redDiamondIcon;
    Ref<TextBox> nameLabel, priceLabel, moneyPriceLabel, redDiamondPriceLabel;
    Ref<SceneObject> buyButton, useButton, ownedLabel, inUseLabel, priceContent;

    int32_t price = 0;
    GunStoreWindow::WeaponParameters WeaponParameters;

    void SetData(const GunStoreWindow::WeaponParameters& weapon);
    void UpdateView();
    void BuyButton();
    void UseButton();
};

}  // namespace Game
