#include "game/shell/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterVideoMultiplierAnimation, RegisterWindow_Confetti, RegisterResultsWindow,
    RegisterMessageWindows, RegisterRateMeWindow, RegisterSettingsWindow, RegisterMainMenuWindow,
    RegisterMissionsWindow, RegisterUIMission, RegisterPhoneHUD, RegisterLanguageWindow, RegisterSceneDoor,
    RegisterGameManager, RegisterMissionWindow, RegisterMissionScreens;

void RegisterWindowsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterVideoMultiplierAnimation, RegisterWindow_Confetti, RegisterResultsWindow,
              RegisterMessageWindows, RegisterRateMeWindow, RegisterSettingsWindow, RegisterMainMenuWindow,
              RegisterMissionsWindow, RegisterUIMission, RegisterPhoneHUD, RegisterLanguageWindow,
              RegisterSceneDoor, RegisterGameManager, RegisterMissionWindow, RegisterMissionScreens});
}

}  // namespace Game
