#pragma once

#include <vector>

#include "game/base/Stored.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Shows hands that teach how to steer a vehicle, until the player has done it once.
class SteeringArrowsTutorial : public Component {
public:
    static void Describe(TypeBuilder<SteeringArrowsTutorial>& type);

    static inline const StoredFlag ShowSteeringArrowsTutorial{"ShowSteeringArrowsTutorial", FlagForm::One,
                                                              true};

    std::vector<Ref<SceneObject>> arrowsHandTutorial;

    void HideArrows();

    void OnFrame() override;
};

}  // namespace Game
