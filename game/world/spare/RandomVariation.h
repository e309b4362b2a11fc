#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

// Components that make equal props look different.

namespace platform {
class Animator;
struct Material;
}  // namespace platform

namespace Game {

/// Replaces all materials with "_COLOR" in their name by one of `materials`, chosen at random.
class RandomMaterial : public Component {
public:
    static void Describe(TypeBuilder<RandomMaterial>& type);

    std::vector<std::shared_ptr<Material>> materials;

    void RandomColor();

    void OnStart() override { RandomColor(); }
};

/// Plays an animator state again and again, at random intervals.
class RandomStartAnimation : public Component {
public:
    static void Describe(TypeBuilder<RandomStartAnimation>& type);

    Ref<Animator> anim;  ///< if null, the Animator on the same object
    std::string animationName;
    float minDelay = 2, maxDelay = 5;  ///< seconds between two starts

    void OnEnable() override { StartRoutine(PlayNowAndThen(*this)); }

private:
    static Routine PlayNowAndThen(RandomStartAnimation& self);
};

}  // namespace Game
