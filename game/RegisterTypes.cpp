#include "game/RegisterTypes.h"

namespace Game {

void RegisterGameTypes(TypeRegistry& types) {
    RegisterValuesTypes(types);
    RegisterNeighboursTypes(types);
    RegisterMissionsTypes(types);
    RegisterStoresTypes(types);
    RegisterHudTypes(types);
    RegisterPeopleTypes(types);
    RegisterVehiclesTypes(types);
    RegisterBotsTypes(types);
    RegisterControlsTypes(types);
    RegisterDressingTypes(types);
}

}  // namespace Game
