#include "game/demolition/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterDemolition;

void RegisterDemolitionTypes(TypeRegistry& types) { AddTypes(types, "Game", {RegisterDemolition}); }

}  // namespace Game
