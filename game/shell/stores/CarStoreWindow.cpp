#include "game/shell/stores/CarStoreWindow.h"

#include <algorithm>

#include "game/base/Rounding.h"
#include "game/base/Show.h"
#include "game/money/Balances.h"
#include "game/shell/stores/ResourcesHUD.h"
#include "game/shell/stores/StoreWindow.h"
#include "game/shell/stores/UIVehicleItem.h"
#include "platform/storage/Storage.h"

namespace Game {

using VehicleParameter = CarStoreWindow::VehicleParameter;

namespace {

StoredInt PaidFor(const VehicleParameter& vehicle) {
    return StoredInt("CarStoreWindow_PartialPaymentAmount" + vehicle.name);
}

}  // namespace

void VehicleParameter::Describe(TypeBuilder<VehicleParameter>& type) {
    type.Field<&VehicleParameter::name>()
        .Field<&VehicleParameter::templateName>()
        .Field<&VehicleParameter::useRedDiamonds>()
        .Field<&VehicleParameter::allowPartialPayment>()
        .Field<&VehicleParameter::price>()
        .Field<&VehicleParameter::description>()
        .Field<&VehicleParameter::icon>()
        .Field<&VehicleParameter::maxSpeed>()
        .Field<&VehicleParameter::isShown>();
}

bool VehicleParameter::IsBought() const {
    return StoredFlag("CarStoreWindow_Is_Bought" + name, FlagForm::Five);
}
void VehicleParameter::SetBought(bool value) const {
    StoredFlag("CarStoreWindow_Is_Bought" + name, FlagForm::Five) = value;
}
bool VehicleParameter::IsUsed() const { return StoredFlag("CarStoreWindow_Is_Used" + name, FlagForm::Five); }
int32_t VehicleParameter::PartialPaymentAmount() const { return PaidFor(*this); }

int32_t VehicleParameter::GetStartingPrice() const {
    return WholePart(RoundTo(PriceMultiplier * static_cast<float>(price), 50));
}

int32_t VehicleParameter::RemainingPrice() const {
    auto paid = allowPartialPayment ? int64_t{PartialPaymentAmount()} : 0;
    return Saturated(std::max<int64_t>(GetStartingPrice() - paid, 0));
}

bool VehicleParameter::AddMoneyPartially(int32_t amount) const {
    if (!allowPartialPayment) return false;
    PaidFor(*this) = Saturated(int64_t{PartialPaymentAmount()} + amount);
    if (RemainingPrice() > 0) return false;
    PaidFor(*this) = 0;
    Buy();
    return true;
}

void VehicleParameter::Buy() const {
    SetBought(true);
    IVehicleStore::OnVehicleBoughtEvent.Raise(templateName);
}

void CarStoreWindow::Describe(TypeBuilder<CarStoreWindow>& type) {
    type.Field<&CarStoreWindow::moneyPriceCurve>()
        .Field<&CarStoreWindow::showResourcesHUD>()
        .Field<&CarStoreWindow::attentionIcons>()
        .Field<&CarStoreWindow::vehicles>()
        .Field<&CarStoreWindow::uiItemTemplate>()
        .Field<&CarStoreWindow::uiItems>()
        .Field<&CarStoreWindow::content>()
        .Method("SetPrices", &CarStoreWindow::SetPrices);
}

const VehicleParameter* CarStoreWindow::GetVehicleParameters(std::string_view templateName) const {
    auto found = std::ranges::find_if(vehicles, [&](const VehicleParameter& vehicle) {
        return templateName.find(vehicle.templateName) != std::string_view::npos;
    });
    return found == vehicles.end() ? nullptr : &*found;
}

bool CarStoreWindow::IsBought(std::string_view templateName) const {
    auto vehicle = GetVehicleParameters(templateName);
    return vehicle && vehicle->IsBought();
}

void CarStoreWindow::TryBuyWeapon(UIVehicleItem& item) {
    auto& vehicle = item.VehicleParameters;
    auto& balance = vehicle.useRedDiamonds ? Balances::RedDiamondsAmount : Balances::MoneyAmount;
    if (vehicle.IsBought()) return;               // the button was pressed twice
    Storage::Batch purchase(Storage::Current());  // save payment and purchase together
    if (balance.TrySpend(vehicle.GetPrice())) {
        vehicle.Buy();
    } else {
        StoreWindow::Open();
    }
    UpdateView();
}

bool CarStoreWindow::CanBuySomething() const {
    int32_t money = Balances::MoneyAmount, diamonds = Balances::RedDiamondsAmount;
    return std::ranges::any_of(vehicles, [&](const VehicleParameter& vehicle) {
        return (vehicle.useRedDiamonds ? diamonds : money) >= vehicle.GetPrice() && !vehicle.IsBought();
    });
}

void CarStoreWindow::TryShowAttentionIcons() {
    Dot.LookUp([this] { return CanBuySomething(); });
    UpdateAttentionIcons();
}

void CarStoreWindow::UpdateView() {
    for (auto& item : uiItems) {
        if (initialize && item) item->UpdateView();
    }
    UpdateAttentionIcons();
}

void CarStoreWindow::SetPrices() {
    for (size_t i = 0; i < vehicles.size(); ++i) {
        if (!vehicles[i].useRedDiamonds)
            vehicles[i].price = WholePart(moneyPriceCurve.At(static_cast<float>(i)));
    }
}

void CarStoreWindow::Initialize() {
    UpdateView();
    StandardWindow::Initialize();
    balances = Balances::OnResourcesSet.Add(this, &CarStoreWindow::TryShowAttentionIcons);
    for (auto& vehicle : vehicles) {
        if (vehicle.price <= 0) vehicle.SetBought(true);
    }
}

void CarStoreWindow::BuildItems() {
    size_t i = 0;
    for (auto& vehicle : vehicles) {
        if (!vehicle.isShown) continue;
        if (i == uiItems.size()) {
            if (!uiItemTemplate) return;
            uiItems.push_back(CopyEntry(uiItemTemplate, content));
        }
        auto& item = uiItems[i++];
        if (!item) continue;
        item->SetData(vehicle);
        item->Owner().SetActive(true);
    }
}

void CarStoreWindow::OnWillShow() {
    Dot.ShowAttentionIcons = false;
    if (!std::exchange(initialize, true)) BuildItems();
    UpdateView();
    StandardWindow::OnWillShow();
}

void CarStoreWindow::OnWillHide() {
    // Without showResourcesHUD, BalancesWindow leaves the balances as they are. Hide them here, since another
    // window may have shown them.
    if (!showResourcesHUD) ResourcesHUD::HideHud();
    BalancesWindow::OnWillHide();
}

void RegisterCarStoreWindow(TypeRegistry& types) {
    types.Add<VehicleParameter>("Game.CarStoreWindow+VehicleParameter");
    AddComponent<CarStoreWindow, Veltrane::UI::StandardWindow>(types, "Game.CarStoreWindow");
}

}  // namespace Game
