#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Loads another scene, and shows the LoadingWindow in the meantime.
class SceneDoor : public Component {
public:
    static void Describe(TypeBuilder<SceneDoor>& type);

    std::string scene;

    void Open();

private:
    bool isOpen = false;
};

}  // namespace Game
