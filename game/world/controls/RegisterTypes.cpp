#include "game/world/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterKeyboardControls, RegisterGameInput, RegisterUIVirtualJoystick, RegisterUIVirtualTouchZone,
    RegisterUIVirtualButton, RegisterSteeringWheel, RegisterButtonVehicle, RegisterCameraManager,
    RegisterCameraFollow, RegisterReachableSign;

void RegisterControlsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterKeyboardControls, RegisterGameInput, RegisterUIVirtualJoystick,
              RegisterUIVirtualTouchZone, RegisterUIVirtualButton, RegisterSteeringWheel,
              RegisterButtonVehicle, RegisterCameraManager, RegisterCameraFollow, RegisterReachableSign});
}

}  // namespace Game
