#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/base/Static.h"
#include "platform/render/Material.h"

namespace Game {

enum class BlendMode : int32_t { Opaque = 0, Cutout = 1, Fade = 2, Transparent = 3 };
enum class LightingMode : int32_t { Unlit = 0, VertexLit = 1, Lambert = 2, BlinnPhong = 3, OrenNayar = 4 };
enum class ColorMode : int32_t { Custom = 0, Vertex = 1, CustomAndVertex = 2 };
enum class FogMode : int32_t { Enabled = 0, Disabled = 1 };
enum class ReflectionSource : int32_t { Cubemap = 0, Skybox = 1 };
enum class FeatureFlags : int32_t { None = 0, Color = 1, MainTexture = 2, NormalMap = 4, CubeReflection = 8 };
enum class FeatureName : int32_t {
    None,
    LightingUnlit,
    LightingVertexLit,
    LightingLambert,
    LightingBlinnPhong,
    LightingOrenNayar,
    Color,
    VertexColor,
    ColorAndVertexColor,
    MainTexture,
    NormalMap,
    CubemapReflection,
    SkyboxReflection,
    Fog,  ///< set if fog is disabled (despite its name)
};

/// Decides which features of the shader a material uses. It starts with those that the material asks for. If
/// together they cost more than the material's limit, the features with the least impact on quality are
/// dropped first. Settings, textures and keywords are stored in Material::values.
class ShaderFeatureManager {
public:
    struct ShaderFeature {
        int32_t lodImpact = 0;      ///< cost of the feature, counted against the material's _LodLimit
        int32_t qualityImpact = 0;  ///< the lowest are dropped first; negative: never dropped
        FeatureName fallbackFeature = FeatureName::None;
        std::string shaderKeyword;
        bool isEnabled = false;  ///< whether the material asks for it
        bool isUsed = false;
    };

    ShaderFeatureManager();

    std::map<FeatureName, ShaderFeature> shaderFeatures;
    int32_t featureFlags = 0;
    int32_t blendMode = 0;
    std::shared_ptr<Material> currentMaterial;

    void UpdateMaterialInstance(std::shared_ptr<Material> material);
    void ReadFeatures(const Material* material = nullptr);  ///< null: uses currentMaterial
    void OptimizeToLod(int32_t maximumLod);
    void SetAllKeywords(Material* material = nullptr);

    void SetFeatureEnabled(FeatureName name, bool enabled);
    bool IsFeatureEnabled(FeatureName name) const { return shaderFeatures.at(name).isEnabled; }
    bool IsFeatureUsed(FeatureName name) const { return shaderFeatures.at(name).isUsed; }
    int32_t GetFeatureLodImpact(FeatureName name) const { return shaderFeatures.at(name).lodImpact; }
    int32_t GetFeatureQualityImpact(FeatureName name) const { return shaderFeatures.at(name).qualityImpact; }
    int32_t GetFeatureQualitySortingValue(FeatureName name) const;
    int32_t GetFallbackLodDifference(FeatureName name) const;
    int32_t MaxCurrentLod() const;  ///< cost of all features that the material asks for
    bool GetFeatureToggleValue(FeatureName name) const;
    void SetFeatureToggleValue(FeatureName name, bool value);
    void SetKeyword(Material& material, FeatureName name) const;
    static void SetupMaterialWithBlendMode(Material& material, int32_t mode);
};

/// Functions for tools that edit materials of the game's own shader.
class UniversalShaderUtility {
public:
    static constexpr std::string_view ShaderName = "CustomMobile/Universal";
    /// Key of the shader's name in Material::values.
    static constexpr std::string_view ShaderValue = "shader";

    static inline const std::vector<FeatureName> ignoreFeaturesOnLodLimitBar{FeatureName::None,
                                                                             FeatureName::Fog};

    static ShaderFeatureManager& FeatureManager();
    static int32_t NameToFlag(FeatureName name);
    static std::vector<std::shared_ptr<Material>> FindAllValidMaterials();
    static bool IsUsingMobileUniversalShader(const Material& material);
    static bool IsFeatureEnabled(const Material& material, FeatureFlags flags);

private:
    static inline Static<std::shared_ptr<ShaderFeatureManager>> _featureManager;
};

}  // namespace Game
