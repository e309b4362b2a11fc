#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterZQPluginsBinding, RegisterGadsmeBinding, RegisterBSystemUI, RegisterDemolition;

void RegisterNeighboursTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterZQPluginsBinding, RegisterGadsmeBinding, RegisterBSystemUI, RegisterDemolition});
}

}  // namespace Game
