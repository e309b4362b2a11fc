#pragma once

#include <optional>
#include <string>

#include "game/base/Static.h"
#include "game/shell/stores/CarStoreWindow.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/Layers.h"

namespace Game {

class PlayerInteraction;
class VehicleDriver;
class WorldText;

/// A pad before a parked machine. Who stands on it for three seconds gets in, also out of another machine; or
/// he pays for it, little by little, for as long as he stays. One progress is shown for all pads.
class TriggerInGameButton : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerInGameButton>& type);

    LayerMask triggerLayer = Layers::All;
    std::string buttonType;  ///< "get in vehicle" or "buy button"
    Ref<SceneObject> container;
    Ref<WorldText> remainingPrice;
    bool isButtonActive = true;
    float blockButtonDuration = 2;  ///< seconds after it did its job

    WeakRef<VehicleDriver> vehicleDriver;
    float blockButtonTime = 0;  ///< seconds for which it ignores the player

    static float ButtonStep();  ///< of the progress, in a physics step
    void ButtonState(bool state);
    void RemainingPriceUpdate();
    void GetInVehicle();
    void BuyVehicle();
    void DropPurchaseFunds();
    bool IsPlayer(const Collider& other) const;
    void HandleOnVehicleBoughtEvent(const CarStoreWindow::VehicleParameter& vehicleParameter);

    void OnCreate() override;
    void OnStart() override { RemainingPriceUpdate(); }
    void OnFrame() override;
    void OnStep() override;
    void OnDisable() override { Forget(); }
    void OnEnter(Collider& other) override { ResetProgress(other); }
    void OnLeave(Collider& other) override { ResetProgress(other); }
    void OnInside(Collider& other) override;

private:
    bool IsGetIn() const { return buttonType == "get in vehicle"; }
    bool Hold();  ///< true when the time is over
    void ResetProgress(const Collider& other);
    void Forget();
    bool HasWorked(const VehicleDriver& machine);
    bool HasStopped(const VehicleDriver& machine);
    void Seat(PlayerInteraction& player);
    const CarStoreWindow::VehicleParameter* StoreEntry() const;  ///< of its machine, or none
    void Pay(const CarStoreWindow::VehicleParameter& vehicle);

    bool isCounted = false;  ///< in this step, whatever else of the player's machine touches it
    bool isHeld = false;     ///< since then nobody has told that he left
    float stoodFor = 0;      ///< seconds, of a machine on it
    std::optional<float> loadOnArrival;
};

}  // namespace Game
