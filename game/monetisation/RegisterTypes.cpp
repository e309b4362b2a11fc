#include "game/monetisation/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterZQPluginsBinding, RegisterGadsmeBinding;

void RegisterMonetisationTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterZQPluginsBinding, RegisterGadsmeBinding});
}

}  // namespace Game
