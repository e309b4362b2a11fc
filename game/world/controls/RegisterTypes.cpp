#include "game/world/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterKeyboardControls, RegisterGameInput, RegisterUIVirtualJoystick, RegisterUIVirtualTouchZone,
    RegisterUIVirtualButton, RegisterSteeringWheel, RegisterButtonVehicle, RegisterColliderButton,
    RegisterUIButton, RegisterCameraManager, RegisterCameraFollow, RegisterCameraAvoidance,
    RegisterCameraHelpers;

void RegisterControlsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterKeyboardControls, RegisterGameInput, RegisterUIVirtualJoystick,
              RegisterUIVirtualTouchZone, RegisterUIVirtualButton, RegisterSteeringWheel,
              RegisterButtonVehicle, RegisterColliderButton, RegisterUIButton, RegisterCameraManager,
              RegisterCameraFollow, RegisterCameraAvoidance, RegisterCameraHelpers});
}

}  // namespace Game
