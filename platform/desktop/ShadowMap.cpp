#include "platform/desktop/ShadowMap.h"

#include <epoxy/gl.h>

namespace platform {
namespace {

/// Metres. The map contains objects up to this far from its centre, both towards the sun and away from it.
constexpr float Depth = 300;

}  // namespace

ShadowMap::ShadowMap(int side, float reach)
    : side(side),
      reach(reach),
      frame(GraphicsObject::Kind::Framebuffer),
      depth(GraphicsObject::Kind::Texture) {
    glBindTexture(GL_TEXTURE_2D, depth);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, side, side, 0, GL_DEPTH_COMPONENT, GL_FLOAT,
                 nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    constexpr float Sunny[] = {1, 1, 1, 1};
    glTexParameterfv(GL_TEXTURE_2D, GL_TEXTURE_BORDER_COLOR, Sunny);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_BORDER);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_BORDER);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
}

void ShadowMap::LookAt(const Vector3& middle, const Quaternion& light) {
    auto pixel = 2 * reach / static_cast<float>(side);
    auto inLight = light.Inverse() * middle;
    inLight.x = std::round(inLight.x / pixel) * pixel;
    inLight.y = std::round(inLight.y / pixel) * pixel;
    Matrix4 flat;
    flat.m[0] = flat.m[5] = 1 / reach;
    flat.m[10] = 1 / Depth;
    fromWorld = flat * Matrix4::FromPose(light * inLight, light, {1, 1, 1}).Inverse();
}

Matrix4 ShadowMap::InPicture() const {
    return Matrix4::FromPose({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f}) * fromWorld;
}

Frustum ShadowMap::Casters() const { return Frustum(fromWorld, {}); }

void ShadowMap::Begin() const {
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glViewport(0, 0, side, side);
    glClear(GL_DEPTH_BUFFER_BIT);
}

void ShadowMap::Bind(unsigned unit) const {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, depth);
}

}  // namespace platform
