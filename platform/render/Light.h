#pragma once

#include "platform/core/Math.h"
#include "platform/scene/Component.h"

namespace platform {

class Scenery;

/// A far light such as the sun: shines everywhere along its object's forward axis.
class Light : public Component {
public:
    static void Describe(TypeBuilder<Light>& type);

    Color color;
    Color ambient{0.3f, 0.33f, 0.4f, 1};  ///< what also reaches the faces turned away from it

    void OnEnable() override;
    void OnDisable() override;

private:
    Scenery* scenery = nullptr;  ///< that it is part of
};

}  // namespace platform
