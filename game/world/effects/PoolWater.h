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

/// A texture that PoolWater moves over the surface. It drifts at random speeds or, if PoolWater::useSine is
/// set, swings to and fro. The components of the two vectors are:
///
///                    while it drifts                     while it swings
///     LeftRight      lowest and highest speed along y    frequency and amplitude along x
///     ForwardBack    lowest and highest speed along x    frequency and amplitude along y
struct TextureLayer {
    static void Describe(TypeBuilder<TextureLayer>& type);

    std::string layerName;  ///< name of the texture in the material
    Vector2 LeftRight, ForwardBack;
    Vector2 vOffset;  ///< the texture's current offset
};

/// Moves the ripples on the water of a pool.
class PoolWater : public Component {
public:
    static void Describe(TypeBuilder<PoolWater>& type);

    float xVal = 0, yVal = 0;  ///< offset at which a layer starts again after leaving the range -1 to 1
    float lr = 0, fb = 0;      ///< speeds in this frame, along x and y
    bool useSine = false;      ///< layers swing to and fro instead of drifting
    float ripples = 0.4f;      ///< roughness of the water: 0 is a mirror
    std::vector<TextureLayer> TextureLayers{{"_MainTex", {0, 1}, {0, 1}, {}}};

    static bool Between(float value, float min, float max) { return value >= min && value < max; }

    void OnStart() override;
    void OnFrame() override;

private:
    void Swing(TextureLayer& layer) const;
    void Drift(TextureLayer& layer);

    Material* mat() const;  ///< the surface's own copy of its material; null if there is none

    WeakRef<MeshView> surface;
};

}  // namespace Game
