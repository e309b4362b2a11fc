#include "game/shell/windows/SceneDoor.h"

#include <utility>

#include "game/base/FindWindow.h"
#include "game/shell/windows/MessageWindows.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void SceneDoor::Describe(TypeBuilder<SceneDoor>& type) {
    type.Field<&SceneDoor::scene>().Method("Open", &SceneDoor::Open);
}

/// Only the first call has an effect. Otherwise, a second press of the button would load the scene twice.
void SceneDoor::Open() {
    if (std::exchange(isOpen, true)) return;
    if (auto loading = FindWindow<LoadingWindow>()) loading->ShowWithoutTransition();
    World().Load(scene);
}

void RegisterSceneDoor(TypeRegistry& types) { AddComponent<SceneDoor>(types, "Game.SceneDoor"); }

}  // namespace Game
