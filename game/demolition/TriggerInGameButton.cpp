#include "game/demolition/TriggerInGameButton.h"

#include <algorithm>

#include "game/base/Cargo.h"
#include "game/base/FindWindow.h"
#include "game/base/LayerMasks.h"
#include "game/base/PlaceCopy.h"
#include "game/base/RandomPose.h"
#include "game/base/Rounding.h"
#include "game/base/SetTextParameter.h"
#include "game/base/Show.h"
#include "game/money/Balances.h"
#include "game/shell/hud/GameplayUserInterface.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/stores/StoreWindow.h"
#include "game/shell/stores/UIVehicleItem.h"
#include "game/shell/windows/MessageWindows.h"
#include "game/world/effects/WorldText.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "game/world/vehicles/VehicleStats.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Body.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"

namespace Game {

namespace {

auto& Progress = GameplayUserInterface::GetInVehicleProgressValue;

/// Whether the player can pay for the machine by standing on its pad: no window may cover the game. The
/// vehicle store must be closed, too, because the remaining price that it shows would change.
bool CanPayNow() {
    auto store = FindWindow<CarStoreWindow>();
    auto game = FindWindow<GameplayWindow>();
    auto waiting = FindWindow<WaitingWindow>();
    auto isStoreOpen = store && (store->IsVisible() || store->IsShowing());
    return !isStoreOpen && game && game->IsFocused() && !(waiting && waiting->IsVisible());
}

}  // namespace

void TriggerInGameButton::Describe(TypeBuilder<TriggerInGameButton>& type) {
    using T = TriggerInGameButton;
    type.Field<&T::triggerLayer>()
        .Field<&T::buttonType>()
        .Field<&T::container>()
        .Field<&T::remainingPrice>()
        .Field<&T::isButtonActive>()
        .Field<&T::blockButtonDuration>()
        .Method("ButtonState", &T::ButtonState)
        .Method("RemainingPriceUpdate", &T::RemainingPriceUpdate)
        .Method("GetInVehicle", &T::GetInVehicle)
        .Method("BuyVehicle", &T::BuyVehicle)
        .Method("DropPurchaseFunds", &T::DropPurchaseFunds)
        .Method("HandleOnVehicleBoughtEvent", &T::HandleOnVehicleBoughtEvent);
}

float TriggerInGameButton::ButtonStep() { return Clock::FixedStep() / 3; }

void TriggerInGameButton::OnCreate() {
    vehicleDriver = Owner().FindUpward<VehicleDriver>();
    UIVehicleItem::OnUseVehicleEvent.Add(this, &TriggerInGameButton::HandleOnVehicleBoughtEvent);
}

void TriggerInGameButton::OnFrame() {
    if (blockButtonTime > 0) blockButtonTime -= World().Time().Delta();
}

/// Resets the progress. OnStep() calls this when the player is no longer on the pad. OnLeave() wouldn't
/// notice it if the pad was hidden under him, or if he got out of a machine that stays on the pad.
void TriggerInGameButton::Forget() {
    stoodFor = 0;
    if (std::exchange(isPlayerOnPad, false)) Progress = 0;
}

void TriggerInGameButton::OnStep() {
    if (std::exchange(wasHandledThisStep, false)) return;
    Forget();
    loadOnArrival.reset();
}

void TriggerInGameButton::ButtonState(bool state) {
    SetActive(container, state);
    isButtonActive = state;
}

bool TriggerInGameButton::IsPlayer(const Collider& other) const {
    if (other.Owner().Find<PlayerInteraction>()) return true;
    auto driver = other.Owner().FindUpward<VehicleDriver>();
    return driver && driver->isDriverInside() && driver != vehicleDriver.Get();
}

void TriggerInGameButton::ResetProgress(const Collider& other) {
    if (IsOn(triggerLayer, other.Owner()) && IsPlayer(other)) Progress = 0;
}

bool TriggerInGameButton::Hold() {
    Progress = std::min(Progress + ButtonStep(), 1.0f);
    return Progress >= 1;
}

/// Whether the player's truck has loaded or unloaded since it came onto the pad. Then he doesn't change
/// machines until he drives onto the pad again.
bool TriggerInGameButton::HasWorked(const VehicleDriver& machine) {
    auto cargo = machine.Find<Cargo>();
    auto load = cargo ? cargo->CurrentFillNormalized() : 0;
    if (!loadOnArrival) loadOnArrival = load;
    return load != loadOnArrival;
}

/// Whether the player's machine has stopped on the pad. Without this check, he would change machines or spend
/// his money when he only drives across the pad.
bool TriggerInGameButton::HasStopped(const VehicleDriver& machine) {
    // A machine has stopped when it is slower than `Standing` (m/s). The player only pays after standing
    // still for `Moment` (seconds), because he may just be looking around.
    constexpr float Standing = 0.5f, Moment = 1;
    if (machine.rigid && machine.rigid->Velocity().Length() > Standing) {
        Forget();
        return false;
    }
    stoodFor += Clock::FixedStep();
    return IsGetIn() || stoodFor >= Moment;
}

void TriggerInGameButton::OnInside(Collider& other) {
    if (wasHandledThisStep || !IsPlayer(other)) return;
    if (blockButtonTime > 0) {
        blockButtonTime = 1;  // stays blocked until he has left the pad
        return;
    }
    if (!isButtonActive || !IsOn(triggerLayer, other.Owner())) return;
    wasHandledThisStep = isPlayerOnPad = true;
    auto machine = other.Owner().FindUpward<VehicleDriver>();
    if (machine && IsGetIn() && HasWorked(*machine)) {
        Forget();
        blockButtonTime = 1;
    } else if (!machine || HasStopped(*machine)) {
        IsGetIn() ? GetInVehicle() : BuyVehicle();
    }
}

void TriggerInGameButton::GetInVehicle() {
    auto player = Player::Instance->Get();
    auto interaction = player ? player->playerInteraction.Get() : nullptr;
    if (!vehicleDriver || vehicleDriver->isDriverInside() || !interaction || !Hold()) return;
    Progress = 0;
    Seat(*interaction);
}

/// Puts the player into the machine. If he came in another one, that returns to its starting position.
void TriggerInGameButton::Seat(PlayerInteraction& player) {
    auto left = player._myVehicleDriver();
    if (left == vehicleDriver.Get()) return;
    if (player.inVehicle()) player.StepOutAtOnce();
    player.GetInVehicle(vehicleDriver.Get());
    blockButtonTime = blockButtonDuration;
    if (left) left->SetStartingPosition();
}

void TriggerInGameButton::HandleOnVehicleBoughtEvent(
    const CarStoreWindow::VehicleParameter& vehicleParameter) {
    auto player = Player::Instance->Get();
    if (!vehicleDriver || !player || !player->playerInteraction) return;
    if (vehicleParameter.templateName == vehicleDriver->Owner().Name()) Seat(*player->playerInteraction);
}

const CarStoreWindow::VehicleParameter* TriggerInGameButton::StoreEntry() const {
    auto store = FindWindow<CarStoreWindow>();
    return store ? store->GetVehicleParameters(vehicleDriver->Owner().Name()) : nullptr;
}

void TriggerInGameButton::BuyVehicle() {
    auto stats = vehicleDriver ? vehicleDriver->Find<VehicleStats>() : nullptr;
    if (!stats || stats->IsUnlocked()) return;
    if (!CanPayNow()) {
        Progress = 0;
        return;
    }
    auto isOver = Hold();
    auto vehicle = StoreEntry();
    if (!vehicle || !vehicle->allowPartialPayment) return;
    if (vehicle->RemainingPrice() <= 0) {
        RemainingPriceUpdate();
    } else if (Balances::MoneyAmount > 0) {
        Pay(*vehicle);
    } else if (isOver) {
        Progress = 0;
        StoreWindow::Open();
    }
}

void TriggerInGameButton::Pay(const CarStoreWindow::VehicleParameter& vehicle) {
    constexpr float Duration = 6;  // seconds for the whole price
    constexpr float DropChance = 0.3f;
    Progress = 0;
    auto share = WholePart(static_cast<float>(vehicle.GetStartingPrice()) / Duration * Clock::FixedStep());
    auto amount = std::max(std::min<int32_t>({share, vehicle.RemainingPrice(), Balances::MoneyAmount}), 1);
    Storage::Batch payment(Storage::Current());
    if (!Balances::TrySpendMoney(amount)) return;
    auto isBought = vehicle.AddMoneyPartially(amount);
    if (Random::Current().Unit() < DropChance) DropPurchaseFunds();
    RemainingPriceUpdate();
    if (isBought) blockButtonTime = blockButtonDuration;
}

void TriggerInGameButton::DropPurchaseFunds() {
    constexpr float Chance = 0.8f, Above = 2.5f, Spread = 0.5f;
    if (Random::Current().Unit() >= Chance) return;
    auto money = Resources::Current().LoadTemplate("DroppedPurchaseMoney");
    auto place = Owner().Position() + Vector3{0, Above, 0} + RandomPoint() * Spread;
    if (money) PlaceCopy(money, place, Owner().Rotation() * RandomRotation());
}

void TriggerInGameButton::RemainingPriceUpdate() {
    if (!remainingPrice || !vehicleDriver) return;
    auto stats = vehicleDriver->Find<VehicleStats>();
    if (!stats || stats->IsUnlocked()) return remainingPrice->SetText("");
    auto vehicle = StoreEntry();
    if (!vehicle) return;
    auto price = vehicle->RemainingPrice();
    remainingPrice->SetText(price > 0 ? "$" + WithThousands(price) : "");
}

void RegisterTriggerInGameButton(TypeRegistry& types) {
    AddComponent<TriggerInGameButton>(types, "Game.TriggerInGameButton");
}

}  // namespace Game
