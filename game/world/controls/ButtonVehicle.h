#pragma once

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class VehicleDriver;
class VehicleSync;

/// Hangs on a vehicle and says what one can do with it: get in, or look for it in the store. What nobody
/// drives himself, like a ferry, does something else instead.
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
    AuthoredCalls OnGetInEvent;  ///< without a vehicle

    bool CanGetIn() const;  ///< as the player sees it: a lesson may hide the button
    void ChangeState(ButtonState state);
    void UpdateView();
    void OnClick();

    void OnCreate() override;
    void OnStart() override;
};

}  // namespace Game
