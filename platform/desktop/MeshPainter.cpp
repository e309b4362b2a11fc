#include "platform/desktop/MeshPainter.h"

#include <cmath>
#include <epoxy/gl.h>
#include <numbers>

#include "platform/device/Screen.h"
#include "platform/render/Camera.h"
#include "platform/render/Light.h"
#include "platform/render/Sky.h"
#include "platform/scene/World.h"

namespace platform {
namespace {

constexpr float NearReach = 16;  // metres from the centre of the nearer shadow map to its edges
// Metres. Ground that is at least this far below the camera hides nobody, so Camera::cut leaves it whole.
constexpr float GroundBelow = 1.5f;
constexpr float Nowhere = -1e6f;  // metres; a height below which there is nothing

MeshShading ShadingOf(PictureQuality quality, bool isSkinned, bool fades = false) {
    switch (quality) {
        case PictureQuality::Low:
            return {isSkinned, true, false, fades, 0};
        case PictureQuality::Medium:
            return {isSkinned, false, false, fades, 2};
        default:
            return {isSkinned, false, false, fades, 3};
    }
}

/// The value for Frustum::leastSize, which leaves out objects that would cover only a pixel or two.
float LeastSize(PictureQuality quality) { return quality == PictureQuality::Low ? 0.004f : 0.0015f; }

// Texture units of the tables and the shadow maps. MeshBatches::Gather() binds the tables to 0 and 1.
enum : unsigned { Materials, Bones, NearShadow, WideShadow };

Vector3 Linear(const Color& color) {
    auto part = [](float shown) { return std::pow(std::max(shown, 0.0f), 2.2f); };
    return {part(color.red), part(color.green), part(color.blue)};
}

void Set(const Shader& shader, const char* name, const Vector3& value) {
    glUniform3f(shader.Find(name), value.x, value.y, value.z);
}

void Set(const Shader& shader, const char* name, const Matrix4& value) {
    glUniformMatrix4fv(shader.Find(name), 1, GL_FALSE, value.m.data());
}

void Set(const Shader& shader, const char* name, float value) { glUniform1f(shader.Find(name), value); }

void SetUnit(const Shader& shader, const char* name, unsigned unit) {
    glUniform1i(shader.Find(name), static_cast<GLint>(unit));
}

/// Sets the parameters that the shaders need to place vertices.
void SetTables(const Shader& shader, int bonesPerVertex, float time) {
    Set(shader, "time", time);
    SetUnit(shader, "materials", Materials);
    SetUnit(shader, "bones", Bones);
    glUniform1i(shader.Find("bonesPerVertex"), bonesPerVertex);
}

int SideOf(ShadowResolution resolution) { return 512 * (static_cast<int>(resolution) + 1); }

}  // namespace

struct MeshPainter::View {
    View(const Scenery& scenery, const Camera& camera, const Surface& surface);
    void SetLight(const Shader& shader) const;
    Vector3 Shaded() const;

    Matrix4 toScreen;
    Vector4 cut = Camera::NoCut;
    /// The direction from the eye to a pixel is firstPixel + x * right + y * up.
    Vector3 firstPixel, right, up;
    Vector3 eye, toSun{0, 1, 0}, sun, above{1, 1, 1}, below{1, 1, 1}, top, horizon;
    float fog = 0, lamps = 0;
    bool hasSky = false;
};

MeshPainter::View::View(const Scenery& scenery, const Camera& camera, const Surface& surface)
    : eye(camera.Owner().Position()) {
    auto screen = Screen::Current().Size();
    auto aspect = screen.x / screen.y;
    toScreen = camera.FromWorld(aspect);
    cut = camera.cut;
    auto half = camera.HalfView(aspect);
    auto rotation = camera.Owner().Rotation();
    firstPixel = rotation * Vector3{-half.x, -half.y, 1};
    right = rotation * Vector3{2 * half.x / static_cast<float>(surface.Width()), 0, 0};
    up = rotation * Vector3{0, 2 * half.y / static_cast<float>(surface.Height()), 0};

    if (auto light = scenery.CurrentLight()) {
        toSun = light->Owner().Rotation() * Vector3{0, 0, -1};
        sun = Linear(light->color) * light->strength;
        above = Linear(light->above);
        below = Linear(light->below);
    }
    top = horizon = Linear(camera.background);
    if (auto sky = scenery.CurrentSky()) {
        top = Linear(sky->top);
        horizon = Linear(sky->horizon);
        fog = sky->fog;
        lamps = sky->lamps;
        hasSky = true;
    }
}

void MeshPainter::View::SetLight(const Shader& shader) const {
    Set(shader, "eye", eye);
    Set(shader, "toSun", toSun);
    Set(shader, "sunColor", sun);
    Set(shader, "above", above);
    Set(shader, "below", below);
    Set(shader, "top", top);
    Set(shader, "horizon", horizon);
    Set(shader, "fogDensity", fog);
    Set(shader, "lamps", lamps);
    Set(shader, "firstPixel", firstPixel);
    Set(shader, "right", right);
    Set(shader, "up", up);
}

/// The share of the light on level ground that remains in the shade, for each colour.
Vector3 MeshPainter::View::Shaded() const {
    auto direct = sun * std::max(toSun.y, 0.0f);
    auto left = [](float around, float direct) { return around / std::max(around + direct, 0.001f); };
    return {left(above.x, direct.x), left(above.y, direct.y), left(above.z, direct.z)};
}

MeshPainter::Shadows::Shadows(const PictureSettings& settings)
    : resolution(settings.shadowResolution),
      distance(settings.shadowDistance),
      near(SideOf(resolution), NearReach),
      wide(SideOf(resolution), distance) {}

MeshPainter::MeshPainter(PictureQuality quality)
    : quality(quality),
      surfaces{MakeMeshShader(ShadingOf(quality, false)), MakeMeshShader(ShadingOf(quality, true))},
      fading{MakeMeshShader(ShadingOf(quality, false, true)), MakeMeshShader(ShadingOf(quality, true, true))},
      casters{MakeShadowShader(false), MakeShadowShader(true)},
      sky(MakeSkyShader()) {
    if (quality == PictureQuality::Low) stillShadows.emplace();
}

void MeshPainter::FollowSettings(const PictureSettings& settings) {
    bonesPerVertex = settings.bonesPerVertex;
    if (quality == PictureQuality::Low) return;
    auto isRight = shadows && shadows->resolution == settings.shadowResolution &&
                   shadows->distance == settings.shadowDistance;
    if (!isRight) shadows.emplace(settings);
}

void MeshPainter::Paint(const Scenery& scenery, const Camera& camera, const Surface& surface) {
    // Seconds after which the wind repeats: a multiple of the periods of all its waves.
    constexpr double WindRepeats = 20 * std::numbers::pi;
    time = static_cast<float>(std::fmod(camera.Owner().World().Time().Time(), WindRepeats));
    FollowSettings(scenery.settings);
    if (stillShadows) ++stillShadows->frames;
    View view(scenery, camera, surface);
    frustums.assign(1, Frustum(view.toScreen, view.eye));
    frustums[0].layers = camera.layers;
    frustums[0].leastSize = LeastSize(quality);
    auto light = scenery.CurrentLight();
    if (light) AddShadows(view, camera, *light);
    batches.Gather(scenery, frustums);

    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    if (frustums.size() > 2) {
        PaintShadows(shadows->near, 1);
        PaintShadows(shadows->wide, 2);
    } else if (frustums.size() > 1) {
        PaintShadows(stillShadows->map, 1);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, surface.Frame());
    glViewport(0, 0, surface.Width(), surface.Height());
    glClearColor(camera.background.red, camera.background.green, camera.background.blue, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    if (view.cut != Camera::NoCut) glEnable(GL_CLIP_DISTANCE0);
    PaintSurfaces(view);
    glDisable(GL_CLIP_DISTANCE0);
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
    glActiveTexture(GL_TEXTURE0);
}

/// Adds a frustum for each shadow map that has to be drawn in this frame.
void MeshPainter::AddShadows(const View& view, const Camera& camera, const Light& light) {
    auto add = [&](ShadowMap& map, const Vector3& middle) {
        map.LookAt(middle, light.Owner().Rotation());
        frustums.push_back(map.Casters());
        // Icons and marks for the player throw no shadows.
        frustums.back().layers = camera.layers & ~(LayerMask(1) << Layers::Ui);
        frustums.back().leastSize = LeastSize(quality);
    };
    if (stillShadows && stillShadows->AreOld(view)) {
        stillShadows->eye = view.eye;
        stillShadows->toSun = view.toSun;
        stillShadows->frames = 0;
        add(stillShadows->map, view.eye);
        frustums.back().onlyStill = true;
    }
    if (!shadows) return;
    auto ahead = camera.Owner().Rotation() * Vector3{0, 0, 0.8f};
    for (auto map : {&shadows->near, &shadows->wide}) add(*map, view.eye + ahead * map->Reach());
}

/// Whether the shadow map has to be drawn again: because the camera or the sun has moved too far, or because
/// the map is so old that objects may have appeared or vanished.
bool MeshPainter::StillShadows::AreOld(const View& view) const {
    constexpr float Step = 12;  // metres that the camera can move before the map is drawn again
    constexpr int Most = 120;   // frames after which the map is drawn again in any case
    return frames > Most || (view.eye - eye).Length() > Step || Dot(view.toSun, toSun) < 0.9999f;
}

void MeshPainter::PaintShadows(const ShadowMap& map, size_t sight) const {
    map.Begin();
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(2, 4);
    for (auto isSkinned : {false, true}) {
        auto& shader = isSkinned ? casters.skinned : casters.stiff;
        shader.Use();
        SetTables(shader, bonesPerVertex, time);
        Set(shader, "toScreen", map.FromWorld());
        batches.DrawSolid(sight, isSkinned);
    }
    glDisable(GL_POLYGON_OFFSET_FILL);
}

void MeshPainter::PrepareSurfaces(const Shader& shader, const View& view) const {
    shader.Use();
    SetTables(shader, bonesPerVertex, time);
    view.SetLight(shader);
    Set(shader, "toScreen", view.toScreen);
    glUniform4f(shader.Find("cut"), view.cut.x, view.cut.y, view.cut.z, view.cut.w);
    Set(shader, "keptBelow", Nowhere);
    Set(shader, "seeThrough", 0.0f);
    if (stillShadows) {
        Set(shader, "toStillShadow", stillShadows->map.InPicture());
        auto shaded = view.Shaded();
        Set(shader, "shaded", shaded);
        Set(shader, "direct", Vector3{1, 1, 1} - shaded);
        SetUnit(shader, "stillShadow", NearShadow);
        stillShadows->map.Bind(NearShadow);
    }
    if (!shadows) return;
    Set(shader, "toNearShadow", shadows->near.FromWorld());
    Set(shader, "toWideShadow", shadows->wide.FromWorld());
    SetUnit(shader, "nearShadow", NearShadow);
    SetUnit(shader, "wideShadow", WideShadow);
    shadows->near.Bind(NearShadow);
    shadows->wide.Bind(WideShadow);
}

void MeshPainter::PaintSurfaces(const View& view) const {
    for (auto isSkinned : {false, true}) {
        PrepareSurfaces(isSkinned ? surfaces.skinned : surfaces.stiff, view);
        if (view.cut != Camera::NoCut) glDisable(GL_CULL_FACE);  // the inside of what is cut fills the gap
        batches.DrawSolid(0, isSkinned);
        glEnable(GL_CULL_FACE);
        if (!batches.AnyFades()) continue;
        PrepareSurfaces(isSkinned ? fading.skinned : fading.stiff, view);
        glDisable(GL_CULL_FACE);  // what stays of a house in the way is also seen from inside
        batches.DrawFading(isSkinned);
        glEnable(GL_CULL_FACE);
    }
    auto whole = view;
    whole.cut = Camera::NoCut;
    if (batches.AnyFollowed()) PaintFollowed(whole);
    PrepareSurfaces(Ground(), view);
    Set(Ground(), "keptBelow", view.eye.y - GroundBelow);
    batches.DrawGround();
    Set(Ground(), "keptBelow", Nowhere);
    if (view.hasSky) PaintSky(view);

    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
    glDepthMask(GL_FALSE);
    for (auto isSkinned : {false, true}) {
        auto& shader = isSkinned ? surfaces.skinned : Ground();
        shader.Use();
        Set(shader, "seeThrough", 1.0f);
        batches.DrawSeeThrough(isSkinned);
    }
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

/// Draws the player's body or vehicle (Scenery::followed): first the pixels that a nearer mesh hides, then
/// the visible ones. All other solid meshes except the ground have to be drawn already.
void MeshPainter::PaintFollowed(const View& view) const {
    glDepthFunc(GL_GREATER);
    glDepthMask(GL_FALSE);
    for (auto isSkinned : {false, true}) {
        PrepareSurfaces(isSkinned ? fading.skinned : fading.stiff, view);
        batches.DrawHidden(isSkinned);
    }
    glDepthFunc(GL_LESS);
    glDepthMask(GL_TRUE);
    for (auto isSkinned : {false, true}) {
        PrepareSurfaces(isSkinned ? surfaces.skinned : surfaces.stiff, view);
        batches.DrawFollowed(isSkinned);
    }
}

/// Draws the sky at all pixels where there is no mesh.
void MeshPainter::PaintSky(const View& view) const {
    sky.Use();
    view.SetLight(sky);
    glBindVertexArray(emptyLayout);
    glFrontFace(GL_CCW);
    glDepthFunc(GL_LEQUAL);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDepthFunc(GL_LESS);
}

}  // namespace platform
