#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

// So that equal props don't look alike.

namespace platform {
class Animator;
struct Material;
}  // namespace platform

namespace Game {

/// Gives whatever is of a material "…_COLOR…" one of several others.
class RandomMaterial : public Component {
public:
    static void Describe(TypeBuilder<RandomMaterial>& type);

    std::vector<std::shared_ptr<Material>> materials;

    void RandomColor();

    void OnStart() override { RandomColor(); }
};

/// Plays a state of an animator now and then.
class RandomStartAnimation : public Component {
public:
    static void Describe(TypeBuilder<RandomStartAnimation>& type);

    Ref<Animator> anim;  ///< none: the one beside it
    std::string animationName;
    float minDelay = 2, maxDelay = 5;  ///< seconds

    void OnEnable() override { StartRoutine(PlayNowAndThen(*this)); }

private:
    static Routine PlayNowAndThen(RandomStartAnimation& self);
};

}  // namespace Game
