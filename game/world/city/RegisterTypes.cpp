#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterCity, RegisterTrafficLights, RegisterFlyingCamera, RegisterDaylight, RegisterAtPlaces,
    RegisterChangingPart;

void RegisterCityTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterCity, RegisterTrafficLights, RegisterFlyingCamera, RegisterDaylight, RegisterAtPlaces,
              RegisterChangingPart});
}

}  // namespace Game
