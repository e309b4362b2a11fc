#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class TextBox;
}

namespace Game {

/// An entry of the ParticleMenu.
struct ParticleExamples {
    static void Describe(TypeBuilder<ParticleExamples>& type);

    std::string title, description;
    bool isWeaponEffect = false;
    Ref<SceneObject> particleSystemGO;
    Vector3 particlePosition;  ///< relative to ParticleMenu::spawnLocation
    Vector3 particleRotation;  ///< degrees
};

/// Shows one particle effect at a time. Buttons lead to the next and the previous one.
class ParticleMenu : public Component {
public:
    static void Describe(TypeBuilder<ParticleMenu>& type);

    std::vector<ParticleExamples> particleSystems;
    Ref<SceneObject> gunObject;  ///< visible while a weapon's effect shows
    Ref<SceneObject> spawnLocation;
    Ref<TextBox> title, description, navigationDetails;

    int32_t currentIndex = 0;
    WeakRef<SceneObject> currentGO;

    void Navigate(int32_t i);  ///< goes `i` entries forward, or back if negative

    void OnStart() override;
};

}  // namespace Game
