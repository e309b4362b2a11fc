#include "game/multiplayer/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace MasterServer {
platform::TypeSource RegisterMasterServerClient;
}

namespace Game {

TypeSource RegisterBSystemUI, RegisterCustomNetAuthenticator, RegisterCustomNetManager, RegisterDoorManager,
    RegisterInstance, RegisterRunLocalHostManager, RegisterIsland, RegisterForm, RegisterUIPopup,
    RegisterUIAuth, RegisterUIBuildInfoText, RegisterUICategory, RegisterUIServerList, RegisterUIMessage,
    RegisterPlayerLook, RegisterBSystem, RegisterPlaceableObject, RegisterItemDrop, RegisterIslandPlayer,
    RegisterItemInHand, RegisterIslandBoat, RegisterIslandHud, RegisterIslandKeeper, RegisterItemShop,
    RegisterUIPlayerInventory, RegisterPropertyArea, RegisterSlotMachineManager, RegisterTPCameraController,
    RegisterTPCharacterController;

void RegisterMultiplayerTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {MasterServer::RegisterMasterServerClient,
              RegisterBSystemUI,
              RegisterCustomNetAuthenticator,
              RegisterCustomNetManager,
              RegisterDoorManager,
              RegisterInstance,
              RegisterRunLocalHostManager,
              RegisterIsland,
              RegisterForm,
              RegisterUIPopup,
              RegisterUIAuth,
              RegisterUIBuildInfoText,
              RegisterUICategory,
              RegisterUIServerList,
              RegisterUIMessage,
              RegisterPlayerLook,
              RegisterBSystem,
              RegisterPlaceableObject,
              RegisterItemDrop,
              RegisterIslandPlayer,
              RegisterItemInHand,
              RegisterIslandBoat,
              RegisterIslandHud,
              RegisterIslandKeeper,
              RegisterItemShop,
              RegisterUIPlayerInventory,
              RegisterPropertyArea,
              RegisterSlotMachineManager,
              RegisterTPCameraController,
              RegisterTPCharacterController});
}

}  // namespace Game
