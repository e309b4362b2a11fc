#include "platform/desktop/MeshShaders.h"

#include <string>
#include <string_view>

#include "platform/core/Text.h"

namespace platform {
namespace {

constexpr auto Version = "#version 330 core\n";

// Moves each vertex with its object or its bones. The tables `materials` and `bones` consist of rows of four
// floats. A bone has three rows: those of its matrix. A material has three rows:
// 1. linear colour, gloss
// 2. glow, opacity, 1 if it is transparent, ripples (-1 for a window, -2 for ground)
// 3. drift: how far the two layers of waves on water have moved
constexpr auto Placing = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in float shade;
layout(location = 3) in uint material;
layout(location = 4) in vec4 rowX;
layout(location = 5) in vec4 rowY;
layout(location = 6) in vec4 rowZ;
// x, y: first rows of the object's materials and bones in their tables; z: the visible share, see SeenView;
// w: MeshView::staysBelow
layout(location = 7) in vec4 tables;
layout(location = 10) in uint sway;     // how far the wind moves the vertex, in millimetres
uniform samplerBuffer materials;
uniform float seeThrough;              // 1 while transparent materials are drawn, otherwise 0
uniform mat4 toScreen;
uniform float time;
#ifdef SKINNED
layout(location = 8) in uvec4 followed;
layout(location = 9) in vec4 weights;
uniform samplerBuffer bones;
uniform int bonesPerVertex;
#endif

mat3x4 Pose() {
#ifdef SKINNED
    mat3x4 pose = mat3x4(0);
    float whole = 0;
    for (int i = 0; i < bonesPerVertex && weights[i] > 0; ++i) {
        int bone = int(tables.y) + int(followed[i]) * 3;
        pose += mat3x4(texelFetch(bones, bone), texelFetch(bones, bone + 1), texelFetch(bones, bone + 2)) *
                weights[i];
        whole += weights[i];
    }
    return pose / whole;
#else
    return mat3x4(rowX, rowY, rowZ);
#endif
}

// The position in the world, moved by the wind: slow gusts and a quick flutter.
vec3 InWorld(mat3x4 pose) {
    vec3 place = vec4(position, 1) * pose;
    if (sway == 0u) return place;
    float gust = sin(time * 1.1 - place.x * 0.21 - place.z * 0.13) * 0.6 + 0.2;
    float flutter = sin(time * 5.3 - dot(place, vec3(2.6, 0.9, 3.1)));
    return place + vec3(gust + flutter * 0.2, flutter * 0.25, gust * 0.4 + flutter * 0.4) * float(sway) * 0.001;
}

// Turns a normal into the world. Also correct for stretched and mirrored objects.
vec3 Turned(vec3 way, mat3x4 pose) {
    mat3 rows = mat3(pose[0].xyz, pose[1].xyz, pose[2].xyz), axes = transpose(rows);
    mat3 turn = mat3(cross(axes[1], axes[2]), cross(axes[2], axes[0]), cross(axes[0], axes[1]));
    return turn * way * sign(dot(axes[0], turn[0]));
}

// The position on the screen. Solid and transparent materials are drawn one after the other: vertices of the other
// kind are moved off the screen.
vec4 OnScreen(vec3 place, float isSeeThrough) {
    return isSeeThrough == seeThrough ? toScreen * vec4(place, 1) : vec4(0, 0, 2, 1);
}
)";

// Light, sky and fog. All calculations use linear colours; Shown() converts the result for the screen.
constexpr auto Lighting = R"(
uniform vec3 eye, toSun, sunColor, above, below, top, horizon;
uniform float fogDensity, lamps;
uniform vec3 firstPixel, right, up;   // direction to the lower left pixel; steps to the next pixels

vec3 WayThrough(vec2 pixel) { return firstPixel + right * pixel.x + up * pixel.y; }

vec3 Sky(vec3 way) {
    float down = 1 - clamp(way.y, 0, 1);
    float near = max(dot(way, toSun), 0);
    near *= near * near;
    near *= near;
    return mix(top, horizon, down * down * down) + sunColor * 0.12 * near * near;
}

// Tone mapping, and conversion from linear colours to the screen's. It approximates, within 1 %, the film curve
// x (2.51 x + 0.03) / (x (2.43 x + 0.59) + 0.14) for x = 0.86 * light, to the power of 1 / 2.2, and is far cheaper.
vec3 Shown(vec3 light) {
    vec3 root = sqrt(light);
    return root * (0.9632 * root + 0.0750) / (root * (root - 0.0976) + 0.2652);
}

vec3 InFog(vec3 light, vec3 fromEye, float glow) {
    float square = dot(fromEye, fromEye), near = inversesqrt(square), far = square * near * fogDensity;
    float fog = (1 - exp(-far * sqrt(far))) * (1 - 0.8 * clamp(glow, 0, 1));
    return mix(light, Sky(vec3(fromEye.x * near, 0.02, fromEye.z * near)), fog);  // colour just above the horizon
}

// Approximates sin(2 * pi * turns), and is far cheaper.
float Wave(float turns) {
    float part = turns - floor(turns + 0.5);
    return part * (8 - 16 * abs(part));
}

// Slight changes of brightness on ground and water, in soft patches. Without them, a lawn is one flat colour.
float Patches(vec2 at, float fine) {
    float wide = Wave(dot(at, vec2(0.115, 0.071))), near = Wave(dot(at, vec2(0.31, -0.24)) + wide * 0.4);
    return Wave(dot(at, vec2(-0.062, 0.103))) * (0.08 * wide + 0.05 * fine * near);
}

// The strength of fine lines at this distance: they fade, because they would only flicker far away.
float Fineness(float ahead) { return min(250 / (ahead * ahead), 1); }

// Adds the reflection of the sky to water, which is strong where the view is nearly parallel to the surface.
vec3 UnderSky(vec3 light, vec3 fromEye) {
    float along = 1 + min(fromEye.y * inversesqrt(dot(fromEye, fromEye)), 0);
    along *= along;
    return mix(light, mix(top, horizon, 0.5), 0.45 * along * along);
}

// The waves of water. y: brightness of the bright lines on them; x and z: slope of the surface.
vec3 Ripples(vec2 place, vec4 drift) {
    vec2 a = mat2(0.301, 0.110, -0.110, 0.301) * place + drift.xy;
    vec2 b = mat2(0.159, -0.120, 0.120, 0.159) * place + drift.zw;
    vec2 bent = a + 0.3 * vec2(Wave(b.y), Wave(b.x));  // hides that the pattern repeats
    float line = 1 - min(abs(Wave(bent.x) + Wave(bent.y)) * 2.2, 1);
    return vec3(Wave(bent.x + 0.25), line * line, Wave(bent.y + 0.25));
}

// The light of a surface, in linear colours. paint: colour and gloss; look: glow and opacity. Alpha is the opacity.
vec4 Lit(vec3 fromEye, vec3 normal, float shade, vec4 paint, vec2 look, float sunlit) {
    float towards = dot(normal, toSun), direct = max(towards, 0) * sunlit;
    float open = shade * (shade * 0.35 + 0.65);
    vec3 around = mix(below, above, normal.y * 0.5 + 0.5) * open;
    around += above * 0.45 * max(-towards, 0) * open;  // light reflected by sunlit surfaces opposite
    vec3 light = paint.rgb * (sunColor * direct * mix(0.75, 1, shade) + around + look.x * (1 + 2 * lamps));
    float mirror = 0;
    if (paint.a > 0) {
        vec3 toEye = -normalize(fromEye);
        float gloss = paint.a * paint.a, rim = 1 - max(dot(normal, toEye), 0);
        rim *= rim;
        mirror = gloss * mix(0.10, 0.75, rim * rim);
        vec3 mirrored = reflect(-toEye, normal);
        vec3 seen = mix(below * 0.6, Sky(mirrored), smoothstep(-0.25, 0.02, mirrored.y));
        light = mix(light, seen * open, mirror);
        float halfway = max(dot(normal, normalize(toSun + toEye)), 0);
        light += sunColor * direct * gloss * pow(halfway, 20 + 300 * gloss) * 1.2;
    }
    return vec4(light, max(look.y, mirror));
}
)";

constexpr auto CornerStep = R"(
#ifdef PER_VERTEX
out vec4 lit;
#else
uniform vec3 eye;
out vec3 place, facing;
out float open;
flat out vec4 paint;
flat out vec2 look;
#endif
#ifdef FADING
flat out float share;
out float aboveFoot;
#endif
flat out float ripples;
flat out vec4 drift;
uniform vec4 cut;         // Camera::cut
uniform float keptBelow;  // height below which nothing is cut

void main() {
    mat3x4 pose = Pose();
    vec3 inWorld = InWorld(pose), turned = Turned(normal, pose), fromEye = inWorld - eye;
    int first = int(tables.x) + int(material) * 3;
    vec4 color = texelFetch(materials, first), more = texelFetch(materials, first + 1);
    gl_Position = OnScreen(inWorld, more.z);
    gl_ClipDistance[0] = max(dot(cut, vec4(inWorld, 1)), keptBelow - inWorld.y);
    ripples = more.w;
    drift = texelFetch(materials, first + 2);
#ifdef PER_VERTEX
    lit = Lit(fromEye, normalize(turned), shade, color, more.xy, 1);
    // A random brightness for windows at night. Cheap, because all vertices calculate it.
    float bright = fract(dot(floor(inWorld * 0.6), vec3(0.731, 0.417, 0.293)));
    lit.rgb += vec3(0.75, 0.40, 0.12) * (float(more.w == -1) * lamps * bright * bright);
#else
    place = inWorld;
    facing = turned;
    open = shade;
    paint = color;
    look = more.xy;
#endif
#ifdef FADING
    share = tables.z;
    aboveFoot = inWorld.y - tables.w;
#endif
}
)";

// Leaves out some of the pixels of a mesh that is fading in or out, evenly spread. See SeenView::share.
constexpr auto FadeStep = R"(
#ifdef FADING
flat in float share;
in float aboveFoot;  // metres above MeshView::staysBelow
void Fade() {
    if (aboveFoot < 0) return;
    float chance = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    if (!gl_FrontFacing || (chance < abs(share)) != (share >= 0)) discard;
}
#else
void Fade() {}
#endif
)";

constexpr auto PixelStep = R"(
in vec3 place, facing;
in float open;
flat in vec4 paint;
flat in vec2 look;
flat in float ripples;
flat in vec4 drift;
uniform vec4 cut;
out vec4 result;

#ifdef SHADOW_TAPS
uniform mat4 toNearShadow, toWideShadow;
uniform sampler2DShadow nearShadow, wideShadow;

// The share of sunlight at a place in the map, as the average of several reads, for soft edges.
float SunIn(sampler2DShadow map, vec3 at) {
    vec2 texel = 1.2 / vec2(textureSize(map, 0));
    float sum = 0;
    for (int x = 0; x < SHADOW_TAPS; ++x) {
        for (int y = 0; y < SHADOW_TAPS; ++y) {
            sum += texture(map, vec3(at.xy + (vec2(x, y) - (SHADOW_TAPS - 1) * 0.5) * texel, at.z));
        }
    }
    return sum / (SHADOW_TAPS * SHADOW_TAPS);
}

bool IsInside(vec3 at) { return all(greaterThan(at.xy, vec2(0.01))) && all(lessThan(at.xy, vec2(0.99))); }

float Sunlit(vec3 normal) {
    vec3 at = (toNearShadow * vec4(place + normal * 0.04, 1)).xyz * 0.5 + 0.5;
    if (IsInside(at)) return SunIn(nearShadow, at - vec3(0, 0, 0.00005));
    at = (toWideShadow * vec4(place + normal * 0.16, 1)).xyz * 0.5 + 0.5;
    if (!IsInside(at)) return 1.0;
    // Shadows fade near the edge of the map. Otherwise their end would be a visible line that moves with the player.
    vec2 aside = abs(at.xy - 0.5);
    return mix(SunIn(wideShadow, at - vec3(0, 0, 0.0003)), 1, smoothstep(0.44, 0.49, max(aside.x, aside.y)));
}
#endif

// Draws rooms behind a window, without any geometry (interior mapping). Some rooms are dark; others have a lamp below
// the ceiling, a piece of furniture at the back wall, and curtains.
vec3 Rooms(vec3 normal, vec3 fromEye) {
    const vec3 size = vec3(1.7, 3.0, 2.8);
    // Treats a curved wall as a few flat ones. Otherwise each pixel would show another room.
    vec2 along = normalize(round(vec2(normal.z, -normal.x) * 3.1) + 0.0001);
    vec2 at = vec2(dot(place.xz, along), place.y) / size.xy;
    vec2 room = floor(at), within = at - room;
    float wall = floor(dot(place.xz, vec2(-along.y, along.x)) * 0.5);
    float dice = fract(sin(dot(vec3(room, wall), vec3(12.9898, 78.233, 37.719))) * 4375.85);
    if (dice > 0.45) return vec3(0);

    vec3 way = vec3(dot(fromEye.xz, along), fromEye.y, -dot(fromEye, normal)) / size + 0.00001;
    vec2 toSides = (step(0, way.xy) - within) / way.xy;
    float toBack = 1 / max(way.z, 0.001), far = min(min(toSides.x, toSides.y), toBack);
    vec3 seen = vec3(within, 0) + way * far;
    float light = 1.15 - 0.9 * length(seen - vec3(0.5, 0.85, 0.5));
    float other = fract(dice * 17);
    if (far == toBack && seen.y < 0.25 + 0.4 * other && abs(seen.x - 0.3 - 0.4 * other) < 0.2) light *= 0.45;
    if (far == toSides.y && way.y < 0) light *= 0.5;
    float curtain = step(0.36, abs(within.x - 0.5)) * (0.85 + 0.15 * cos(within.x * 110));
    light = mix(light, 0.6 * curtain, step(0.01, curtain));
    return mix(vec3(1.0, 0.42, 0.10), vec3(1.0, 0.62, 0.26), other) * light * (0.7 + fract(dice * 41));
}

// Multiplies the brightness of the ground: soft patches of several sizes, like traces of feet, tyres and rain.
float Worn(vec2 at) {
    vec2 wide = mat2(0.8, 0.6, -0.6, 0.8) * at * 0.043, near = mat2(0.6, -0.8, 0.8, 0.6) * at * 0.19;
    wide += 0.21 * vec2(Wave(wide.y * 1.7 + 0.1), Wave(wide.x * 1.3));
    near += 0.17 * vec2(Wave(near.y * 1.9), Wave(near.x * 1.4 + 0.3));
    float spots = Wave(near.x) * Wave(near.y);
    return 1 + 0.07 * Wave(wide.x) * Wave(wide.y) - 0.10 * smoothstep(0.15, 0.8, spots) + 0.04 * spots;
}

void main() {
    Fade();
    vec3 normal = normalize(facing), fromEye = place - eye, wave = vec3(0);
    float sunlit = 1, patches = 0;
    if (ripples > 0) {
        patches = Patches(place.xz, 0);
        wave = Ripples(place.xz, drift) * ripples * Fineness(1 / gl_FragCoord.w) * (1 + 6 * patches);
        normal = normalize(normal + vec3(wave.x, 0, wave.z) * 0.12);
    }
#ifdef SHADOW_TAPS
    if (dot(normal, toSun) > 0) sunlit = Sunlit(normal);
#endif
    // What Camera::cut has opened looks solid, because its inside is painted like an end face at the plane.
    bool isEnd = !gl_FrontFacing && cut.xyz != vec3(0);
    vec4 lit = isEnd ? Lit(fromEye, -cut.xyz, 1, vec4(paint.rgb, 0), vec2(0, 1), 0)
                     : Lit(fromEye, normal, open, paint, look, sunlit);
    if (ripples == -2) lit.rgb *= Worn(place.xz);
    if (ripples > 0) lit.rgb = UnderSky(lit.rgb * (1 + patches), fromEye);
    lit.rgb += (sunColor * sunlit + above) * wave.y * 0.2;
    if (lamps > 0 && ripples == -1 && abs(normal.y) < 0.5) lit.rgb += Rooms(normal, fromEye) * lamps;
    result = vec4(Shown(InFog(lit.rgb, fromEye, look.x)), lit.a);
}
)";

constexpr auto LitPixelStep = R"(
in vec4 lit;
out vec4 result;

#ifdef GROUND
flat in float ripples;
flat in vec4 drift;
uniform mat4 toStillShadow;
uniform sampler2DShadow stillShadow;
uniform vec3 shaded, direct;  // shares of the light on level ground: ambient and sunlight; together 1

vec3 OnGround(vec3 light, vec3 fromEye) {
    vec3 place = eye + fromEye;
    float fine = Fineness(1 / gl_FragCoord.w), patches = Patches(place.xz, fine);
    light *= (shaded + direct * texture(stillShadow, (toStillShadow * vec4(place, 1)).xyz)) * (1 + patches);
    if (ripples <= 0) return light;
    light = UnderSky(light, fromEye);
    return light + (sunColor + above) * Ripples(place.xz, drift).y * fine * ripples * (1 + 6 * patches) * 0.2;
}
#endif

// Fog is calculated per pixel here, because large surfaces have too few vertices.
void main() {
    Fade();
    vec3 fromEye = WayThrough(gl_FragCoord.xy) / gl_FragCoord.w, light = lit.rgb;
#ifdef GROUND
    if (ripples > 0 || ripples == -2) light = OnGround(light, fromEye);
#endif
    result = vec4(Shown(InFog(light, fromEye, 0)), lit.a);
}
)";

constexpr auto ShadowCornerStep = R"(
void main() {
    int first = int(tables.x) + int(material) * 3;
    gl_Position = OnScreen(InWorld(Pose()), texelFetch(materials, first + 1).z);
}
)";

constexpr auto ShadowPixelStep = "void main() {}";

constexpr auto SkyCornerStep = R"(
void main() {
    gl_Position = vec4(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1, 1, 1);
    gl_ClipDistance[0] = 1;
}
)";

constexpr auto SkyPixelStep = R"(
out vec4 result;
void main() {
    vec3 there = normalize(WayThrough(gl_FragCoord.xy));
    result = vec4(Shown(Sky(there) + sunColor * smoothstep(0.9990, 0.9994, dot(there, toSun))), 1);
}
)";

using Texts = std::initializer_list<std::string_view>;

Shader Build(Texts cornerStep, Texts pixelStep) {
    std::string steps[2];
    for (auto text : cornerStep) steps[0] += text;
    for (auto text : pixelStep) steps[1] += text;
    return {steps[0].c_str(), steps[1].c_str()};
}

std::string_view SkinLine(bool isSkinned) { return isSkinned ? "#define SKINNED\n" : ""; }

}  // namespace

Shader MakeMeshShader(const MeshShading& shading) {
    auto skin = SkinLine(shading.isSkinned);
    auto fading = shading.fades ? "#define FADING\n" : "";
    if (shading.isPerVertex) {
        auto ground = shading.isGround ? "#define GROUND\n" : "";
        return Build({Version, skin, fading, "#define PER_VERTEX\n", Placing, Lighting, CornerStep},
                     {Version, ground, fading, FadeStep, Lighting, LitPixelStep});
    }
    auto taps = shading.shadowTaps > 0 ? Format("#define SHADOW_TAPS {0}\n", shading.shadowTaps) : "";
    return Build({Version, skin, fading, Placing, CornerStep},
                 {Version, taps, fading, FadeStep, Lighting, PixelStep});
}

Shader MakeShadowShader(bool isSkinned) {
    return Build({Version, SkinLine(isSkinned), Placing, ShadowCornerStep}, {Version, ShadowPixelStep});
}

Shader MakeSkyShader() { return Build({Version, SkyCornerStep}, {Version, Lighting, SkyPixelStep}); }

}  // namespace platform
