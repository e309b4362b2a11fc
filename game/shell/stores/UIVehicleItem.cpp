#include "game/shell/stores/UIVehicleItem.h"

#include "game/base/FindWindow.h"
#include "game/base/Show.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/stores/GarageController.h"

namespace Game {

void UIVehicleItem::Describe(TypeBuilder<UIVehicleItem>& type) {
    type.Field<&UIVehicleItem::icon>()
        .Field<&UIVehicleItem::maxSpeedFill>()
        .Field<&UIVehicleItem::nameLabel>()
        .Field<&UIVehicleItem::moneyPriceLabel>()
        .Field<&UIVehicleItem::redDiamondsPriceLabel>()
        .Field<&UIVehicleItem::buyButton>()
        .Field<&UIVehicleItem::useButton>()
        .Field<&UIVehicleItem::ownedLabel>()
        .Field<&UIVehicleItem::inUseLabel>()
        .Field<&UIVehicleItem::moneyPriceContent>()
        .Field<&UIVehicleItem::redDiamondsPriceContent>()
        .Method("BuyButton", &UIVehicleItem::BuyButton)
        .Method("UseButton", &UIVehicleItem::UseButton);
}

void UIVehicleItem::SetData(const CarStoreWindow::VehicleParameter& vehicle) {
    VehicleParameters = vehicle;
    price = vehicle.GetPrice();
    ShowPicture(icon, vehicle.icon);
    ShowTranslation(nameLabel, vehicle.name);
    ShowShare(maxSpeedFill, vehicle.maxSpeed);
    UpdateView();
}

void UIVehicleItem::UpdateView() {
    auto& vehicle = VehicleParameters;
    auto isOwned = vehicle.IsBought();
    SetActive(buyButton, !isOwned);
    SetActive(useButton, isOwned);
    SetActive(ownedLabel, isOwned);
    SetActive(inUseLabel, isOwned && vehicle.IsUsed());
    SetActive(moneyPriceContent, !isOwned && !vehicle.useRedDiamonds);
    SetActive(redDiamondsPriceContent, !isOwned && vehicle.useRedDiamonds);
    ShowNumber(moneyPriceLabel, price);
    ShowNumber(redDiamondsPriceLabel, vehicle.GetPrice());
}

void UIVehicleItem::BuyButton() {
    if (auto store = FindWindow<CarStoreWindow>()) store->TryBuyWeapon(*this);
    UpdateView();
}

void UIVehicleItem::UseButton() {
    if (auto garage = GarageController::Instance->Get())
        garage->MovePlayerToGarage(VehicleParameters.templateName);
    UpdateView();
    if (auto game = FindWindow<GameplayWindow>()) {
        // Hiding the store would lead back to the menu, which pauses the game. The player wants to drive now.
        game->Show();
    } else if (auto store = FindWindow<CarStoreWindow>()) {
        store->Hide();
    }
    OnUseVehicleEvent.Raise(VehicleParameters);
}

void RegisterUIVehicleItem(TypeRegistry& types) { AddComponent<UIVehicleItem>(types, "Game.UIVehicleItem"); }

}  // namespace Game
