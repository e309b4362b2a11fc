#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/core/Ref.h"
#include "platform/scene/Component.h"

namespace platform {
class MeshView;
struct Material;
}  // namespace platform

namespace Game {

/// One of the ripples on a surface. They drift at speeds between the first and the second number, or with
/// waves swing as often as the first and as far as the second says.
struct TextureLayer {
    static void Describe(TypeBuilder<TextureLayer>& type);

    std::string layerName;  ///< the material's texture that moves
    Vector2 LeftRight, ForwardBack;
    Vector2 vOffset;  ///< where it is now
};

/// Lets the water of a pool move.
class PoolWater : public Component {
public:
    static void Describe(TypeBuilder<PoolWater>& type);

    float xVal = 0, yVal = 0;  ///< where a layer begins again that has drifted too far
    float lr = 0, fb = 0;      ///< speeds of this frame
    bool useSine = false;
    float ripples = 0.4f;  ///< how rough it is: 0 is a mirror
    std::vector<TextureLayer> TextureLayers{{"_MainTex", {0, 1}, {0, 1}, {}}};

    static bool Between(float value, float min, float max) { return value >= min && value < max; }

    void OnStart() override;
    void OnFrame() override;

private:
    void Swing(TextureLayer& layer) const;
    void Drift(TextureLayer& layer);

    Material* mat() const;  ///< the surface's own; none without one

    WeakRef<MeshView> surface;
};

}  // namespace Game
