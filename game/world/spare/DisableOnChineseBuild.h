#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Switches objects for builds for the Chinese market. This never is one.
class DisableOnChineseBuild : public Component {
public:
    static void Describe(TypeBuilder<DisableOnChineseBuild>& type);

    bool disableThisObject = true;  ///< in a Chinese build
    std::vector<Ref<SceneObject>> disableObjects, enableObjects;

    void OnCreate() override;
};

}  // namespace Game
