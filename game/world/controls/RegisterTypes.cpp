#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterButtonVehicle, RegisterCameraFollow, RegisterCameraManager, RegisterColliderButton,
    RegisterGameInput, RegisterKeyboardControls, RegisterKeyLetter, RegisterReachableSign,
    RegisterSteeringWheel, RegisterUIVirtualButton, RegisterUIVirtualJoystick, RegisterUIVirtualTouchZone;

void RegisterControlsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterButtonVehicle, RegisterCameraFollow, RegisterCameraManager, RegisterColliderButton,
              RegisterGameInput, RegisterKeyboardControls, RegisterKeyLetter, RegisterReachableSign,
              RegisterSteeringWheel, RegisterUIVirtualButton, RegisterUIVirtualJoystick,
              RegisterUIVirtualTouchZone});
}

}  // namespace Game
