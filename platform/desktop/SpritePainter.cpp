#include "platform/desktop/SpritePainter.h"

#include <algorithm>
#include <cstddef>
#include <epoxy/gl.h>

#include "platform/device/Screen.h"
#include "platform/render/Sky.h"
#include "platform/scene/SceneObject.h"

namespace platform {
namespace {

constexpr auto CornerStep = R"(#version 330 core
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 inPicture;
layout(location = 2) in vec4 color;
uniform mat4 toScreen;
out vec2 at;
out vec4 tint;
void main() {
    at = inPicture;
    tint = color;
    gl_Position = toScreen * vec4(position, 1);
}
)";

constexpr auto PixelStep = R"(#version 330 core
in vec2 at;
in vec4 tint;
uniform sampler2D picture;
out vec4 result;
void main() {
    vec2 there = vec2(at.x > 1 ? fract(at.x) : at.x, at.y);
    // The derivatives of `at` choose the mipmap: those of `there` are wrong where fract() jumps back to 0.
    result = textureGrad(picture, there, dFdx(at), dFdy(at)) * tint;
}
)";

/// Opacity of painted shadows (PictureView::replacesShadow) while real shadows are drawn. It is not 0,
/// because people and cars throw no real shadow in the shade of a house and would seem to float there.
constexpr float Contact = 0.6f;

/// The opacity of a particle at its age: it appears quickly and fades slowly.
float Strength(const Particles::Particle& particle) {
    constexpr float Coming = 0.1f;
    auto share = particle.age / particle.life;
    return share < Coming ? share / Coming : (1 - share) / (1 - Coming);
}

/// The opacity of a particle at this distance from the camera. Smoke and dust fade near the camera, otherwise
/// they would fill the screen. `half` is half the particle's size.
float LeftBeforeCamera(float distance, float half) {
    constexpr float Sizes = 4;     // particles farther away than this many times `half` are fully visible
    constexpr float Farthest = 4;  // metres; particles farther away than this are always fully visible
    auto whole = std::min(Sizes * half, Farthest);
    return std::clamp(2 * distance / whole - 1, 0.0f, 1.0f);
}

}  // namespace

SpritePainter::SpritePainter()
    : shader(CornerStep, PixelStep),
      layout(GraphicsObject::Kind::VertexArray),
      buffer(GraphicsObject::Kind::Buffer) {
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    SetFloatAttribute(0, 3, sizeof(Corner), offsetof(Corner, place));
    SetFloatAttribute(1, 2, sizeof(Corner), offsetof(Corner, inPicture));
    SetFloatAttribute(2, 4, sizeof(Corner), offsetof(Corner, color));
}

void SpritePainter::Gather(const Scenery& scenery, const Camera& camera) {
    auto eye = camera.Owner().Position();
    auto facing = camera.Owner().Rotation();
    auto ahead = facing * Vector3{0, 0, 1};
    auto add = [&](Sprite sprite) {
        auto away = sprite.middle - eye;
        sprite.distance = away.Length();
        if (Dot(away, ahead) > camera.nearest && camera.BeforeCut(sprite.middle) > 0)
            sprites.push_back(sprite);
    };
    auto isSeen = [&](const Component& part) { return camera.layers >> part.Owner().Layer() & 1; };

    sprites.clear();
    for (auto particles : scenery.All<Particles>()) {
        if (!isSeen(*particles)) continue;
        for (auto& particle : particles->Shown()) {
            auto turned = facing * Quaternion::AngleAxis(particle.turn, {0, 0, 1});
            auto half = particle.size * (1 + (particles->growth - 1) * particle.age / particle.life) / 2;
            auto color = particles->color;
            color.alpha *= Strength(particle) * LeftBeforeCamera((particle.place - eye).Length(), half);
            add({&particles->picture, particle.place, turned * Vector3{half, 0, 0},
                 turned * Vector3{0, half, 0}, color, particles->isBright, 0, 1});
        }
    }
    auto sky = scenery.CurrentSky();
    auto lamps = sky ? std::min(sky->lamps, 1.0f) : 0;
    for (auto view : scenery.All<PictureView>()) {
        if ((view->isLamplight && lamps == 0) || !isSeen(*view)) continue;
        auto color = view->color;
        if (view->isLamplight) color.alpha *= lamps;
        if (view->replacesShadow && scenery.quality != PictureQuality::Low) color.alpha *= Contact;
        auto turned = view->facesCamera ? facing : view->Owner().Rotation();
        auto half = view->Owner().Scale() * Vector3{view->size.x / 2, view->size.y / 2, 0};
        auto place = view->Owner().Position();
        if (view->largest > 0) {
            auto allowed = view->largest * camera.HalfView(1).y * Dot(place - eye, ahead);
            half = half * std::clamp(allowed / half.x, 0.0f, 1.0f);
        }
        auto right = turned * Vector3{half.x, 0, 0}, up = turned * Vector3{0, half.y, 0};
        auto filled = std::clamp(view->filled, 0.0f, 1.0f);
        add({&view->picture, place - right * (1 - filled), right * filled, up, color, view->isLamplight, 0,
             view->repeats});
        if (filled == 1) continue;
        add({&view->picture, place + right * filled, right * (1 - filled), up, view->restColor,
             view->isLamplight, 0, view->repeats});
    }
    std::ranges::sort(sprites, std::greater(), &Sprite::distance);
}

void SpritePainter::AddCorners(const Sprite& sprite, float fog) {
    auto far = sprite.distance * fog;
    auto& color = sprite.color;
    auto alpha = color.alpha * std::exp(-far * std::sqrt(far));
    // With alpha 0, the colour is added to what is behind the sprite, without covering it.
    Vector4 tint{color.red * alpha, color.green * alpha, color.blue * alpha, sprite.isBright ? 0 : alpha};
    auto corner = [&](float x, float y) {
        return Corner{sprite.middle + sprite.right * x + sprite.up * y,
                      {(x + 1) / 2 * sprite.repeats, (1 - y) / 2},
                      tint};
    };
    Corner square[] = {corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1)};
    for (auto at : {0, 1, 2, 0, 2, 3}) corners.push_back(square[at]);
}

void SpritePainter::Paint(const Scenery& scenery, const Camera& camera, PictureTextures& textures) {
    Gather(scenery, camera);
    if (sprites.empty()) return;
    auto sky = scenery.CurrentSky();
    corners.clear();
    for (auto& sprite : sprites) AddCorners(sprite, sky ? sky->fog : 0);

    auto size = Screen::Current().Size();
    shader.Use();
    glUniformMatrix4fv(shader.Find("toScreen"), 1, GL_FALSE, camera.FromWorld(size.x / size.y).m.data());
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(Corner)), corners.data(),
                 GL_STREAM_DRAW);
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_FALSE);
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
    for (size_t from = 0, to = 0; from < sprites.size(); from = to) {
        auto& picture = *sprites[from].picture;
        while (to < sprites.size() && *sprites[to].picture == picture) ++to;
        glBindTexture(GL_TEXTURE_2D, textures.Of(picture));
        glDrawArrays(GL_TRIANGLES, static_cast<GLint>(from * 6), static_cast<GLsizei>((to - from) * 6));
    }
    glDisable(GL_BLEND);
    glDepthMask(GL_TRUE);
    glDisable(GL_DEPTH_TEST);
}

}  // namespace platform
