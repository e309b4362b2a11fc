#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

/// Whatever scenes of the game may hold. The SDK's types come first.
void RegisterGameTypes(TypeRegistry& types);

// One for each folder
void RegisterBaseTypes(TypeRegistry& types);
void RegisterValuesTypes(TypeRegistry& types);
void RegisterNeighboursTypes(TypeRegistry& types);
void RegisterStoresTypes(TypeRegistry& types);
void RegisterMissionsTypes(TypeRegistry& types);
void RegisterHudTypes(TypeRegistry& types);
void RegisterWindowsTypes(TypeRegistry& types);
void RegisterPeopleTypes(TypeRegistry& types);
void RegisterVehiclesTypes(TypeRegistry& types);
void RegisterBotsTypes(TypeRegistry& types);
void RegisterControlsTypes(TypeRegistry& types);
void RegisterThingsTypes(TypeRegistry& types);
void RegisterCityTypes(TypeRegistry& types);
void RegisterCompanionsTypes(TypeRegistry& types);

}  // namespace Game
