#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterCity, RegisterTrafficLights, RegisterDaylight, RegisterAtPlaces, RegisterChangingPart;

void RegisterCityTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterCity, RegisterTrafficLights, RegisterDaylight, RegisterAtPlaces, RegisterChangingPart});
}

}  // namespace Game
