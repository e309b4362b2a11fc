#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterATMController, RegisterDroppedMoney, RegisterDroppedRubin;

void RegisterLootTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterATMController, RegisterDroppedMoney, RegisterDroppedRubin});
}

}  // namespace Game
