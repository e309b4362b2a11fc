#pragma once

#include <vector>

#include "platform/scene/DataCopier.h"
#include "platform/scene/World.h"

namespace platform {

/// Makes one copy of a subtree.
class ObjectCopier {
public:
    explicit ObjectCopier(World& world);
    /// Not yet active: nothing of it runs before the caller settles that.
    SceneObject* Copy(const SceneObject& original, SceneObject* parent, Scene& scene);

private:
    SceneObject* CopyStructure(const SceneObject& original, SceneObject* parent, Scene& scene);

    struct Pair {
        Component* original;
        Component* copy;
    };
    World& world;
    DataCopier data;
    std::vector<Pair> components;
};

}  // namespace platform
