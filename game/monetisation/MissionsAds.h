#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Shows a different billboard in each mission.
class MissionsAds : public Component {
public:
    static void Describe(TypeBuilder<MissionsAds>& type);

    std::vector<Ref<SceneObject>> gadsmeAds;  ///< the index is the number of the mission

    void OnEnable() override { StartRoutine(Follow(*this)); }

private:
    static Routine Follow(MissionsAds& self);
};

}  // namespace Game
