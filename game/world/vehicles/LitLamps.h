#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
struct Material;
}

namespace Game {

/// While this component's object is active, lamps of the vehicle above it are lit.
class LitLamps : public Component {
public:
    static void Describe(TypeBuilder<LitLamps>& type);

    std::string paint;  ///< name of the lamps' material in the vehicle's model

    void OnEnable() override;
    void OnDisable() override;

private:
    Material* Lamps() const;

    float unlitGlow = 0;  ///< the material's glow before the lamps were lit
};

}  // namespace Game
