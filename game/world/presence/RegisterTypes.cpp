#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterDestroyByDistance, RegisterDynamicActivator;

void RegisterPresenceTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterDestroyByDistance, RegisterDynamicActivator});
}

}  // namespace Game
