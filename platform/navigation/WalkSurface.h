#pragma once

#include <memory>

#include "platform/navigation/WalkMap.h"
#include "platform/scene/Component.h"

namespace platform {

/// Gives its scene a walk map: the one from a file, or one made at the start from all that stands there.
class WalkSurface : public Component {
public:
    static void Describe(TypeBuilder<WalkSurface>& type);

    std::shared_ptr<WalkMap> map;

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
};

}  // namespace platform
