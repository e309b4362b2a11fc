/*
 * Decides which shader features a material uses and writes them to it as keywords.
 * UpdateMaterialInstance reads the wanted features from the material's values and drops some of
 * them to meet its LOD limit; SetAllKeywords then writes the result. A feature has two states:
 * isEnabled is what the material asks for, isUsed is what is left after the limit.
 * UniversalShaderUtility holds the shared manager and finds the materials in the world that have
 * the right shader.
 */
#include "game/world/spare/UniversalShaderUtility.h"

#include <algorithm>

#include "game/base/Rounding.h"
#include "platform/core/EngineLog.h"
#include "platform/render/MeshView.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

/// Reads a whole number from a material, which may store it with decimals. 0 if it is missing.
int32_t NumberOf(const Material& material, std::string_view property) {
    auto value = material.values.Find(std::string(property));
    if (!value) return 0;
    if (value->Is<int32_t>()) return value->As<int32_t>();
    if (value->Is<float>()) return WholePart(value->As<float>());
    if (value->Is<double>()) return WholePart(static_cast<float>(value->As<double>()));
    // A value of another type, such as text, counts as missing.
    return 0;
}

bool HasTexture(const Material& material, std::string_view texture) {
    auto value = material.values.Find(std::string(texture));
    // A key that is present but holds null is no texture.
    return value && !value->IsNull();
}

}  // namespace

ShaderFeatureManager::ShaderFeatureManager() {
    using enum FeatureName;
    // Each row gives the LOD cost, the quality impact, the fallback and the keyword. A negative
    // impact marks a feature that OptimizeToLod keeps at any limit. The two lightings with a
    // fallback are replaced by Lambert instead of being dropped without a substitute.
    shaderFeatures = {
        {LightingUnlit, {100, -1, None, "LIGHTING_UNLIT"}},
        {LightingVertexLit, {110, -1, None, "LIGHTING_VERTEXLIT"}},
        {LightingLambert, {120, -1, None, "LIGHTING_LAMBERT"}},
        {LightingBlinnPhong, {130, 70, LightingLambert, "LIGHTING_BLINNPHONG"}},
        {LightingOrenNayar, {140, 70, LightingLambert, "LIGHTING_ORENNAYAR"}},
        {Color, {10, -2, None, "USE_COLOR"}},
        {VertexColor, {10, -2, None, "USE_VC"}},
        {ColorAndVertexColor, {10, -2, None, "USE_COLOR_AND_VC"}},
        {MainTexture, {50, -3, None, "USE_TEXTURE"}},
        {NormalMap, {100, 50, None, "USE_BUMPMAP"}},
        {CubemapReflection, {50, 30, None, "USE_REFLECTIONS"}},
        {SkyboxReflection, {40, 30, None, "USE_SKYBOX"}},
        {Fog, {10, -1, None, "DISABLE_FOG"}},
    };
}

// Only updates the state in the manager; the keywords of the material change in SetAllKeywords. A
// null material clears the current one and leaves the features as they were.
void ShaderFeatureManager::UpdateMaterialInstance(std::shared_ptr<Material> material) {
    currentMaterial = std::move(material);
    if (!currentMaterial) return;
    ReadFeatures();
    OptimizeToLod(NumberOf(*currentMaterial, "_LodLimit"));
}

void ShaderFeatureManager::SetFeatureEnabled(FeatureName name, bool enabled) {
    auto& feature = shaderFeatures.at(name);
    // Setting isUsed as well undoes what an earlier OptimizeToLod dropped or added as a fallback.
    // That is why ReadFeatures has to run before it.
    feature.isEnabled = feature.isUsed = enabled;
}

// Without an argument, the current material is read. A feature needs more than its bit in the
// mask: the matching mode and, where it uses one, a texture that is present.
void ShaderFeatureManager::ReadFeatures(const Material* material) {
    if (!material) material = currentMaterial.get();
    if (!material) return;
    featureFlags = NumberOf(*material, "_FeatureMask");
    blendMode = NumberOf(*material, "_BlendMode");
    auto has = [&](FeatureFlags flag) { return (featureFlags & static_cast<int32_t>(flag)) != 0; };

    constexpr FeatureName Lightings[] = {FeatureName::LightingUnlit, FeatureName::LightingVertexLit,
                                         FeatureName::LightingLambert, FeatureName::LightingBlinnPhong,
                                         FeatureName::LightingOrenNayar};
    auto lighting = NumberOf(*material, "_LightMode");
    // The number is the place in Lightings, so at most one lighting is enabled. A number outside 0
    // to 4 turns all of them off.
    for (int32_t i = 0; i < 5; ++i) SetFeatureEnabled(Lightings[i], i == lighting);

    auto colors = static_cast<ColorMode>(NumberOf(*material, "_ColorMode"));
    auto isColored = has(FeatureFlags::Color);
    // The three colour features share one flag, and the mode picks between them. A custom colour
    // equal to the default one doesn't enable the feature.
    SetFeatureEnabled(FeatureName::Color,
                      isColored && colors == ColorMode::Custom && material->color != platform::Color());
    SetFeatureEnabled(FeatureName::VertexColor, isColored && colors == ColorMode::Vertex);
    SetFeatureEnabled(FeatureName::ColorAndVertexColor, isColored && colors == ColorMode::CustomAndVertex);

    SetFeatureEnabled(FeatureName::MainTexture,
                      has(FeatureFlags::MainTexture) && HasTexture(*material, "_MainTex"));
    SetFeatureEnabled(FeatureName::NormalMap, has(FeatureFlags::NormalMap) &&
                                                  HasTexture(*material, "_BumpMap") &&
                                                  lighting >= static_cast<int32_t>(LightingMode::Lambert));

    auto mirrored = static_cast<ReflectionSource>(NumberOf(*material, "_ReflMode"));
    auto isMirror = has(FeatureFlags::CubeReflection);
    SetFeatureEnabled(FeatureName::CubemapReflection,
                      isMirror && mirrored == ReflectionSource::Cubemap && HasTexture(*material, "_Cube"));
    SetFeatureEnabled(FeatureName::SkyboxReflection, isMirror && mirrored == ReflectionSource::Skybox);
    // This feature is reversed: it is enabled when fog is off, to match its keyword DISABLE_FOG.
    SetFeatureEnabled(FeatureName::Fog, NumberOf(*material, "_FogDisabled") != 0);
}

// Drops features, lowest quality impact first, until the sum of the costs is within the limit.
// Take Blinn-Phong (130), a normal map (100), a main texture (50) and disabled fog (10), 290 in
// all, with a limit of 185. Dropping the normal map leaves 190; replacing Blinn-Phong by Lambert
// saves 10 more, and 180 fits. With a limit of 200, Blinn-Phong would have stayed.
void ShaderFeatureManager::OptimizeToLod(int32_t maximumLod) {
    std::vector<FeatureName> enabled;
    for (auto& [name, feature] : shaderFeatures) {
        if (feature.isEnabled) enabled.push_back(name);
    }
    auto total = MaxCurrentLod();
    auto fits = total <= maximumLod;
    if (!fits) {
        std::ranges::stable_sort(enabled, {},
                                 [&](FeatureName name) { return GetFeatureQualityImpact(name); });
    }
    for (auto name : enabled) {
        auto& feature = shaderFeatures.at(name);
        // Once the total fits, all later features stay. Those with a negative impact stay in any
        // case, even if the total never fits.
        feature.isUsed = fits || feature.qualityImpact < 0;
        if (feature.isUsed) continue;
        auto hasFallback = feature.fallbackFeature != FeatureName::None;
        // The fallback is marked as used but not as enabled, so it still counts as something the
        // material didn't ask for. Its own cost remains in the total, and only the difference is
        // subtracted.
        if (hasFallback) shaderFeatures.at(feature.fallbackFeature).isUsed = true;
        total -= hasFallback ? GetFallbackLodDifference(name) : feature.lodImpact;
        fits = total <= maximumLod;
    }
}

void ShaderFeatureManager::SetAllKeywords(Material* material) {
    if (!material) material = currentMaterial.get();
    if (!material) return;
    // Uses the blend mode of the last ReadFeatures, also when another material is passed.
    SetupMaterialWithBlendMode(*material, blendMode);
    for (auto& [name, feature] : shaderFeatures) SetKeyword(*material, name);
    material->values["_FeatureMask"] = static_cast<float>(featureFlags);
}

int32_t ShaderFeatureManager::GetFeatureQualitySortingValue(FeatureName name) const {
    auto quality = GetFeatureQualityImpact(name);
    // Ranks features with a negative impact above the optional ones in the table: -3 becomes 300,
    // while 70 stays 70.
    return quality > 0 ? quality : quality * -100;
}

int32_t ShaderFeatureManager::GetFallbackLodDifference(FeatureName name) const {
    auto& feature = shaderFeatures.at(name);
    if (feature.fallbackFeature == FeatureName::None) return 0;
    return feature.lodImpact - GetFeatureLodImpact(feature.fallbackFeature);
}

int32_t ShaderFeatureManager::MaxCurrentLod() const {
    int32_t sum = 0;
    // Counts enabled features, not used ones, so the sum is the cost before anything is dropped.
    for (auto& [name, feature] : shaderFeatures) sum += feature.isEnabled ? feature.lodImpact : 0;
    return sum;
}

bool ShaderFeatureManager::GetFeatureToggleValue(FeatureName name) const {
    return (featureFlags & UniversalShaderUtility::NameToFlag(name)) != 0;
}

// Changes the mask here and in the current material, but no feature state; that follows when
// ReadFeatures runs again. Features with a common flag switch together, and those without a flag,
// such as lighting and fog, leave the mask as it is.
void ShaderFeatureManager::SetFeatureToggleValue(FeatureName name, bool value) {
    auto flag = UniversalShaderUtility::NameToFlag(name);
    featureFlags = value ? featureFlags | flag : featureFlags & ~flag;
    if (currentMaterial) currentMaterial->values["_FeatureMask"] = static_cast<float>(featureFlags);
}

void ShaderFeatureManager::SetKeyword(Material& material, FeatureName name) const {
    auto& feature = shaderFeatures.at(name);
    material.values[feature.shaderKeyword] = feature.isUsed;
}

/// The numbers for source and destination are blend factors: 0 is zero, 1 is one, 5 is the source's alpha,
/// and 10 is one minus the source's alpha.
void ShaderFeatureManager::SetupMaterialWithBlendMode(Material& material, int32_t mode) {
    struct Blending {
        const char* renderType;
        int32_t source, destination, depth;
        const char* keyword;
        int32_t queue;  ///< place in the drawing order, lowest first; -1: the shader's default
    };
    constexpr Blending Modes[] = {
        {"", 1, 0, 1, nullptr, -1},
        {"TransparentCutout", 1, 0, 1, "_ALPHATEST_ON", 2450},
        {"Transparent", 5, 10, 0, "_ALPHABLEND_ON", 3000},
        {"Transparent", 1, 10, 0, "_ALPHAPREMULTIPLY_ON", 3000},
    };
    // An unknown mode leaves the material unchanged.
    if (mode < 0 || mode >= static_cast<int32_t>(std::size(Modes))) return;
    auto& blending = Modes[mode];
    material.values["RenderType"] = std::string(blending.renderType);
    material.values["_SrcBlend"] = blending.source;
    material.values["_DstBlend"] = blending.destination;
    material.values["_ZWrite"] = blending.depth;
    // Writes all three keywords, so that the one of the former mode is switched off. The null
    // check comes first because a string_view can't be compared with a null pointer.
    for (std::string_view keyword : {"_ALPHATEST_ON", "_ALPHABLEND_ON", "_ALPHAPREMULTIPLY_ON"})
        material.values[std::string(keyword)] = blending.keyword && keyword == blending.keyword;
    material.values["renderQueue"] = blending.queue;
    // Modes that don't write depth count as see-through. The cutout mode writes depth and
    // therefore doesn't.
    material.isSeeThrough = blending.depth == 0;
}

// Creates the manager on first use. Callers share it and its current material, so a call to
// UpdateMaterialInstance affects them all.
ShaderFeatureManager& UniversalShaderUtility::FeatureManager() {
    if (!*_featureManager) _featureManager = std::make_shared<ShaderFeatureManager>();
    return **_featureManager;
}

int32_t UniversalShaderUtility::NameToFlag(FeatureName name) {
    switch (name) {
        case FeatureName::Color:
        case FeatureName::VertexColor:
        case FeatureName::ColorAndVertexColor:
            return static_cast<int32_t>(FeatureFlags::Color);
        case FeatureName::MainTexture:
            return static_cast<int32_t>(FeatureFlags::MainTexture);
        case FeatureName::NormalMap:
            return static_cast<int32_t>(FeatureFlags::NormalMap);
        case FeatureName::CubemapReflection:
        case FeatureName::SkyboxReflection:
            return static_cast<int32_t>(FeatureFlags::CubeReflection);
        // Lighting and fog have no bit in the mask; they are read from values of their own.
        default:
            return 0;
    }
}

// Returns the materials that may be changed, one entry for each slot that uses the shader. A
// material shared by several views can therefore appear more than once.
std::vector<std::shared_ptr<Material>> UniversalShaderUtility::FindAllValidMaterials() {
    std::vector<std::shared_ptr<Material>> found;
    // Materials that belong to a mesh must not change. They are copied first: these are the copies, by the
    // original material.
    std::map<const Material*, std::shared_ptr<Material>> copies;
    for (auto view : World::Current().FindAll<MeshView>()) {
        for (size_t at = 0; at < view->MaterialCount(); ++at) {
            auto given = view->MaterialAt(at);
            if (!given || !IsUsingMobileUniversalShader(*given)) continue;
            // The view's own list may be shorter than its number of materials. Slots added here
            // stay empty until they get a copy.
            if (view->materials.size() <= at) view->materials.resize(at + 1);
            auto& material = view->materials[at];
            if (!material) {
                // Views that shared an original share its copy too, so a change still reaches all
                // of them.
                auto& copy = copies[given];
                if (!copy) copy = std::make_shared<Material>(*given);
                material = copy;
            }
            found.push_back(material);
        }
    }
    return found;
}

bool UniversalShaderUtility::IsUsingMobileUniversalShader(const Material& material) {
    auto shader = material.values.Find(std::string(ShaderValue));
    return shader && shader->Is<std::string>() && shader->As<std::string>() == ShaderName;
}

// True if at least one of the given flags is set. It reads the mask in the material, not the state
// of the manager, and logs an error for a material with another shader.
bool UniversalShaderUtility::IsFeatureEnabled(const Material& material, FeatureFlags flags) {
    if (!IsUsingMobileUniversalShader(material)) {
        EngineLog::Error("This material doesn't use mobile universal shader!");
        return false;
    }
    return (NumberOf(material, "_FeatureMask") & static_cast<int32_t>(flags)) != 0;
}

}  // namespace Game
