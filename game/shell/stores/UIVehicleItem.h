#pragma once

#include "game/shell/stores/CarStoreWindow.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"

namespace Game {

/// A vehicle's entry in the CarStoreWindow.
class UIVehicleItem : public Component {
public:
    static void Describe(TypeBuilder<UIVehicleItem>& type);

    static inline StaticEvent<const CarStoreWindow::VehicleParameter&> OnUseVehicleEvent;

    Ref<Image> icon, maxSpeedFill;
    Ref<TextBox> nameLabel, moneyPriceLabel, redDiamondsPriceLabel;
    Ref<SceneObject> buyButton, useButton, ownedLabel, inUseLabel, moneyPriceContent, redDiamondsPriceContent;

    int32_t price = 0;  ///< price in money when the list was created
    CarStoreWindow::VehicleParameter VehicleParameters;

    void SetData(const CarStoreWindow::VehicleParameter& vehicle);
    void UpdateView();
    void BuyButton();
    void UseButton();
};

}  // namespace Game
