#pragma once

#include "platform/desktop/Graphics.h"

namespace platform {

/// Options of the mesh shaders. Each combination is compiled as a shader of its own, so that unused features
/// cost no time.
struct MeshShading {
    bool isSkinned = false;    ///< moves vertices with bones
    bool isPerVertex = false;  ///< light per vertex, not per pixel: for machines without a graphics card
    bool isGround = false;     ///< only with isPerVertex: adds stains, water and the shadows of still objects
    bool fades = false;        ///< leaves out some of the pixels, for meshes that are fading in or out
    /// For soft edges of shadows: each pixel reads a square of the shadow map with so many pixels per side.
    /// 0: no shadows.
    int shadowTaps = 0;
};

/// The shader expects vertices in the layout of DeviceMesh.
Shader MakeMeshShader(const MeshShading& shading);
Shader MakeShadowShader(bool isSkinned);  ///< writes only depth, for shadow maps
Shader MakeSkyShader();                   ///< needs no vertex data: draw 3 vertices, which cover the screen

}  // namespace platform
