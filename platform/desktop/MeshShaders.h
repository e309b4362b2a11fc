#pragma once

#include "platform/desktop/Graphics.h"

namespace platform {

/// What the shaders for meshes can do. Each combination is a program of its own, so that none pays for what
/// it does not show.
struct MeshShading {
    bool isSkinned = false;
    bool isPerVertex = false;  ///< light is worked out at corners only: for machines without a graphics card
    bool isGround = false;     ///< with those corners: worn, wet, and in the shade of what stands still
    bool fades = false;        ///< leaves out pixels of what makes room for another mesh
    int shadowTaps = 0;        ///< along a side of the square that is looked at; 0: no shadows
};

/// Vertices come as DeviceMesh lays them out.
Shader MakeMeshShader(const MeshShading& shading);
Shader MakeShadowShader(bool isSkinned);  ///< depth alone
Shader MakeSkyShader();                   ///< fills what is still empty, with a triangle of no vertices

}  // namespace platform
