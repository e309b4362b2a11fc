#include "game/monetisation/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterZQPluginsBinding, RegisterGadsmeBinding, RegisterUsercentricsButton;

void RegisterMonetisationTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterZQPluginsBinding, RegisterGadsmeBinding, RegisterUsercentricsButton});
}

}  // namespace Game
