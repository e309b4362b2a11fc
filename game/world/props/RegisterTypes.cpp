#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterKinematicRigidbodyController, RegisterPlacing, RegisterRandomChildActivator;

void RegisterPropsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterKinematicRigidbodyController, RegisterPlacing, RegisterRandomChildActivator});
}

}  // namespace Game
