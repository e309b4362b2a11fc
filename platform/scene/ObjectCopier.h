#pragma once

#include <vector>

#include "platform/scene/DataCopier.h"
#include "platform/scene/World.h"

namespace platform {

/// Copies an object with everything below it. Create a new ObjectCopier for each copy.
class ObjectCopier {
public:
    explicit ObjectCopier(World& world);
    /// The copy is inactive, and none of its callbacks run, until the caller activates it.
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
