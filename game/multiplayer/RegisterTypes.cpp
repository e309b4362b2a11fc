#include "game/multiplayer/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterBSystemUI;

void RegisterMultiplayerTypes(TypeRegistry& types) { AddTypes(types, "Game", {RegisterBSystemUI}); }

}  // namespace Game
