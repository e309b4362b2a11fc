#include "game/world/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterCity, RegisterTrafficLights, RegisterFlyingCamera, RegisterDaylight, RegisterFerrisWheel,
    RegisterSway, RegisterAtPlaces, RegisterChangingPart;

void RegisterCityTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterCity, RegisterTrafficLights, RegisterFlyingCamera, RegisterDaylight,
              RegisterFerrisWheel, RegisterSway, RegisterAtPlaces, RegisterChangingPart});
}

}  // namespace Game
