#pragma once

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class VehicleDriver;
class VehicleSync;

/// The signs above a vehicle that the player taps: to get in, or to open the store when the vehicle isn't
/// bought yet. On a vehicle that the player can't drive, for example a ferry, a tap runs `OnGetInEvent`.
class ButtonVehicle : public Component {
public:
    enum class ButtonState { None, GetIn, GetOut, Locked };
    static void Describe(TypeBuilder<ButtonVehicle>& type);

    static inline Static<bool> forceHideGetInButton{false};
    static inline const StoredFlag isTutorialHandShowed{"isTutorialHandShowed", FlagForm::Five};

    Ref<VehicleSync> vehicleSync;
    Ref<VehicleDriver> vehicleDriver;
    Ref<SceneObject> getInButton, getOutButton, lockedButton;
    ButtonState buttonState = ButtonState::None;
    Ref<SceneObject> getInHandTutorial;
    AuthoredCalls OnGetInEvent;  ///< runs if neither vehicleSync nor vehicleDriver is set

    bool CanGetIn() const;  ///< whether the get-in button is visible; a tutorial may hide it
    void ChangeState(ButtonState state);
    void UpdateView();
    void OnClick();

    void OnCreate() override;
    void OnStart() override;
};

}  // namespace Game
