#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterIndicatorHintArrow;

void RegisterHudTypes(TypeRegistry& types) { AddTypes(types, "Game", {RegisterIndicatorHintArrow}); }

}  // namespace Game
