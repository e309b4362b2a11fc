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

/// A pad in front of a parked machine. When the player has stayed on it for three seconds, on foot or in
/// another machine, he gets into this one. On a pad of the type "buy button", he pays for the machine
/// instead, little by little while he stays. All pads share one progress bar.
class TriggerInGameButton : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<TriggerInGameButton>& type);

    LayerMask triggerLayer = Layers::All;
    std::string buttonType;  ///< "get in vehicle" or "buy button"
    Ref<SceneObject> container;
    Ref<WorldText> remainingPrice;
    bool isButtonActive = true;
    float blockButtonDuration = 2;  ///< seconds for which the pad ignores the player after use

    WeakRef<VehicleDriver> vehicleDriver;  ///< the VehicleDriver of the parked machine
    float blockButtonTime = 0;             ///< seconds for which the pad still ignores the player

    static float ButtonStep();  ///< how much the progress, 0 to 1, grows in each physics step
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
    bool Hold();  ///< adds a step to the progress; true when it is complete
    void ResetProgress(const Collider& other);
    void Forget();
    bool HasWorked(const VehicleDriver& machine);
    bool HasStopped(const VehicleDriver& machine);
    void Seat(PlayerInteraction& player);
    const CarStoreWindow::VehicleParameter* StoreEntry() const;  ///< the parked machine in the store, or null
    void Pay(const CarStoreWindow::VehicleParameter& vehicle);

    /// Whether the player was already handled in this physics step. His machine may touch the pad with
    /// several colliders, but must be handled only once.
    bool wasHandledThisStep = false;
    bool isPlayerOnPad = false;  ///< set when the pad notices the player; cleared by Forget()
    float stoodFor = 0;          ///< seconds for which the player's machine has stood still on the pad
    /// How full the player's truck was when it came onto the pad, 0 to 1.
    std::optional<float> loadOnArrival;
};

}  // namespace Game
