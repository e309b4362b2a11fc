/*
 * Makes the fields of TutorialStep known to the type registry. IsCompleted() is left out, since it
 * derives its storage key from `name`.
 */
#include "game/base/TutorialStep.h"

#include "platform/core/TypeRegistry.h"

namespace Game {

void TutorialStep::Describe(TypeBuilder<TutorialStep>& type) {
    type.Field<&TutorialStep::name>()
        .Field<&TutorialStep::enableOjects>()
        .Field<&TutorialStep::disableObjects>()
        .Field<&TutorialStep::stepHandlers>();
}

void RegisterTutorialStep(TypeRegistry& types) {
    types.Add<TutorialStep>("Game.TutorialManager+TutorialStep");
}

}  // namespace Game
