#include "game/base/Vibrate.h"

#include "game/shell/windows/SettingsWindow.h"
#include "platform/device/Device.h"

namespace Game {

void Vibrate() {
    if (SettingsWindow::VibrationEnabled) Device::Current().Vibrating.Raise();
}

}  // namespace Game
