#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Would switch objects off and on in builds for the Chinese market. This is never such a build, so
/// disableObjects are active and enableObjects are not.
class DisableOnChineseBuild : public Component {
public:
    static void Describe(TypeBuilder<DisableOnChineseBuild>& type);

    bool disableThisObject = true;  ///< would deactivate this component's own object in a Chinese build
    std::vector<Ref<SceneObject>> disableObjects, enableObjects;

    void OnCreate() override;
};

}  // namespace Game
