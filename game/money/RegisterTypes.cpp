#include "game/money/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterPriceItem, RegisterUpgradeController;

void RegisterMoneyTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterPriceItem, RegisterUpgradeController});
}

}  // namespace Game
