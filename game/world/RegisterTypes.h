#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

// One for each folder
void RegisterPeopleTypes(TypeRegistry& types);
void RegisterVehiclesTypes(TypeRegistry& types);
void RegisterBotsTypes(TypeRegistry& types);
void RegisterControlsTypes(TypeRegistry& types);
void RegisterThingsTypes(TypeRegistry& types);
void RegisterCityTypes(TypeRegistry& types);
void RegisterItemsTypes(TypeRegistry& types);
void RegisterCompanionsTypes(TypeRegistry& types);
void RegisterWorldSpareTypes(TypeRegistry& types);

}  // namespace Game
