#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Activates `disableObjects` and deactivates `enableObjects`. The names describe builds for the Chinese
/// market, where it would be the other way round; this program is never built for it.
class DisableOnChineseBuild : public Component {
public:
    static void Describe(TypeBuilder<DisableOnChineseBuild>& type);

    bool disableThisObject = true;  ///< has no effect; in a Chinese build, it would deactivate this object
    std::vector<Ref<SceneObject>> disableObjects, enableObjects;

    void OnCreate() override;
};

}  // namespace Game
