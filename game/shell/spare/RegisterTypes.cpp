#include "game/shell/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterIgnoreLabelParameters, RegisterImageAnimator, RegisterTestGoogleDoc,
    RegisterMissionRacingFinishLineTrigger;

void RegisterShellSpareTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterIgnoreLabelParameters, RegisterImageAnimator, RegisterTestGoogleDoc,
              RegisterMissionRacingFinishLineTrigger});
}

}  // namespace Game
