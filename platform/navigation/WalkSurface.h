#pragma once

#include <memory>

#include "platform/navigation/WalkMap.h"
#include "platform/scene/Component.h"

namespace platform {

/// Gives Navigation its map while the scene is loaded. The map comes from a file. If there is none, it is
/// baked at the start from the scene's static colliders.
class WalkSurface : public Component {
public:
    static void Describe(TypeBuilder<WalkSurface>& type);

    /// The scene's map. If null, OnStart() bakes one.
    std::shared_ptr<WalkMap> map;

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
};

}  // namespace platform
