#include "game/shell/stores/ResourcesHUD.h"

#include "game/base/FindWindow.h"
#include "game/base/Show.h"

namespace Game {

void ResourcesHUD::Describe(TypeBuilder<ResourcesHUD>& type) {
    type.Field<&ResourcesHUD::redDiamondsLabel>()
        .Field<&ResourcesHUD::moneysLabel>()
        .Field<&ResourcesHUD::ticketsLabel>()
        .Method("AddMoney", &ResourcesHUD::AddMoney)
        .Method("AddRedDiamonds", &ResourcesHUD::AddRedDiamonds);
}

void ResourcesHUD::Initialize() {
    HudWindow::Initialize();
    changes = OnResourcesChanged.Add(this, &ResourcesHUD::UpdateView);
}

void ResourcesHUD::ShowHud() {
    if (auto hud = FindWindow<ResourcesHUD>()) hud->Show();
}
void ResourcesHUD::HideHud() {
    if (auto hud = FindWindow<ResourcesHUD>()) hud->Hide();
}

void ResourcesHUD::UpdateView() {
    ShowNumber(redDiamondsLabel, RedDiamondsAmount);
    ShowNumber(moneysLabel, MoneyAmount);
    ShowNumber(ticketsLabel, TicketsAmount);
}

void ResourcesHUD::OnWillShow() {
    UpdateView();
    HudWindow::OnWillShow();
}

void UIResources::Describe(TypeBuilder<UIResources>& type) {
    type.Field<&UIResources::moneyAmountLabel>()
        .Field<&UIResources::redDiamondsAmountLabel>()
        .Field<&UIResources::ticketsAmountLabel>();
}

void UIResources::OnCreate() { ResourcesHUD::OnResourcesChanged.Add(this, &UIResources::UpdateView); }

void UIResources::UpdateView() {
    ShowNumber(moneyAmountLabel, ResourcesHUD::MoneyAmount);
    ShowNumber(redDiamondsAmountLabel, ResourcesHUD::RedDiamondsAmount);
    ShowNumber(ticketsAmountLabel, ResourcesHUD::TicketsAmount);
}

void RegisterResourcesHUD(TypeRegistry& types) {
    AddComponent<ResourcesHUD, Veltrane::UI::HudWindow>(types, "Game.ResourcesHUD");
    AddComponent<UIResources>(types, "Game.UIResources");
}

}  // namespace Game
