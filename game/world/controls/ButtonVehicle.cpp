#include "game/world/controls/ButtonVehicle.h"

#include "game/base/FindWindow.h"
#include "game/base/IVehicleStore.h"
#include "game/base/Listed.h"
#include "game/base/Show.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/core/TypeSource.h"

namespace Game {

void ButtonVehicle::Describe(TypeBuilder<ButtonVehicle>& type) {
    type.Field<&ButtonVehicle::vehicleSync>()
        .Field<&ButtonVehicle::vehicleDriver>()
        .Field<&ButtonVehicle::getInButton>()
        .Field<&ButtonVehicle::getOutButton>()
        .Field<&ButtonVehicle::lockedButton>()
        .Field<&ButtonVehicle::getInHandTutorial>()
        .Field<&ButtonVehicle::OnGetInEvent>()
        .Method("OnClick", &ButtonVehicle::OnClick);
}

void ButtonVehicle::OnCreate() {
    Listed<ButtonVehicle>::Add(*this);
    if (!vehicleSync) vehicleSync = Owner().FindUpward<VehicleSync>();
    if (!vehicleDriver) vehicleDriver = Owner().FindUpward<VehicleDriver>();
}

void ButtonVehicle::OnStart() { ChangeState(ButtonState::None); }

void ButtonVehicle::ChangeState(ButtonState state) {
    buttonState = vehicleSync && vehicleSync->isLockedNoBought ? ButtonState::Locked : state;
    UpdateView();
}

bool ButtonVehicle::CanGetIn() const { return buttonState == ButtonState::GetIn && !forceHideGetInButton; }

void ButtonVehicle::UpdateView() {
    auto canGetIn = CanGetIn();
    SetActive(getInButton, canGetIn);
    SetActive(getOutButton, false);  // never shown, because the HUD has a button for getting out
    SetActive(lockedButton, buttonState == ButtonState::Locked);
    SetActive(getInHandTutorial, canGetIn && !isTutorialHandShowed);
}

void ButtonVehicle::OnClick() {
    auto player = Player::Instance->Get();
    auto interaction = player ? player->playerInteraction.Get() : nullptr;
    if (buttonState == ButtonState::Locked) {
        if (auto store = FindWindow<IVehicleStore>()) store->Open();
    } else if (buttonState == ButtonState::GetOut && interaction) {
        interaction->GetOutVehicle();
    } else if (buttonState == ButtonState::GetIn && !vehicleDriver && !vehicleSync) {
        OnGetInEvent.Run();
    } else if (buttonState == ButtonState::GetIn && interaction) {
        if (vehicleDriver) {
            interaction->GetInVehicle(vehicleDriver.Get());
        } else {
            interaction->GetInVehicle(vehicleSync.Get());
        }
        isTutorialHandShowed = true;
        ChangeState(ButtonState::GetOut);
    }
    UpdateView();
}

void RegisterButtonVehicle(TypeRegistry& types) { AddComponent<ButtonVehicle>(types, "Game.ButtonVehicle"); }

}  // namespace Game
