#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Boards that belong to a mission each, by its number: only the current one's is there.
class MissionsAds : public Component {
public:
    static void Describe(TypeBuilder<MissionsAds>& type);

    std::vector<Ref<SceneObject>> gadsmeAds;

    void OnEnable() override { StartRoutine(Follow(*this)); }

private:
    static Routine Follow(MissionsAds& self);
};

}  // namespace Game
