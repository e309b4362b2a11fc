#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Deactivates its object some time after each activation.
class DisableAfter : public Component {
public:
    static void Describe(TypeBuilder<DisableAfter>& type);

    float disableTime = 20;  ///< seconds for which the object stays active

    void DisableObject() { Owner().SetActive(false); }

    void OnEnable() override;
};

}  // namespace Game
