/*
 * Raises the device's vibration signal once per call while VibrationEnabled is set.
 */
#include "game/base/Vibrate.h"

#include "game/base/GameState.h"
#include "platform/device/Device.h"

namespace Game {

void Vibrate() {
    if (GameState::VibrationEnabled) Device::Current().Vibrating.Raise();
}

}  // namespace Game
