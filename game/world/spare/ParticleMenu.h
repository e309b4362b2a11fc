#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class TextBox;
}

namespace Game {

struct ParticleExamples {
    static void Describe(TypeBuilder<ParticleExamples>& type);

    std::string title, description;
    bool isWeaponEffect = false;
    Ref<SceneObject> particleSystemGO;
    Vector3 particlePosition;  ///< from where all are shown
    Vector3 particleRotation;  ///< degrees
};

/// Shows effects, one after the other.
class ParticleMenu : public Component {
public:
    static void Describe(TypeBuilder<ParticleMenu>& type);

    std::vector<ParticleExamples> particleSystems;
    Ref<SceneObject> gunObject;  ///< seen with those of weapons
    Ref<SceneObject> spawnLocation;
    Ref<TextBox> title, description, navigationDetails;

    int32_t currentIndex = 0;
    WeakRef<SceneObject> currentGO;

    void Navigate(int32_t i);  ///< so many further

    void OnStart() override;
};

}  // namespace Game
