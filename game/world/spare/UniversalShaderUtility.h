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
    Fog,  ///< stands for fog that is switched off
};

/// Decides which features of the shader a material uses: those it asks for, and of these as many as its limit
/// of costs allows. The least valuable go first. Properties, textures and keywords are the material's values.
class ShaderFeatureManager {
public:
    struct ShaderFeature {
        int32_t lodImpact = 0;      ///< what it costs
        int32_t qualityImpact = 0;  ///< what it is worth; below 0: it always stays
        FeatureName fallbackFeature = FeatureName::None;
        std::string shaderKeyword;
        bool isEnabled = false;  ///< the material asks for it
        bool isUsed = false;
    };

    ShaderFeatureManager();

    std::map<FeatureName, ShaderFeature> shaderFeatures;
    int32_t featureFlags = 0;
    int32_t blendMode = 0;
    std::shared_ptr<Material> currentMaterial;

    void UpdateMaterialInstance(std::shared_ptr<Material> material);
    void ReadFeatures(const Material* material = nullptr);  ///< none: the current one
    void OptimizeToLod(int32_t maximumLod);
    void SetAllKeywords(Material* material = nullptr);

    void SetFeatureEnabled(FeatureName name, bool enabled);
    bool IsFeatureEnabled(FeatureName name) const { return shaderFeatures.at(name).isEnabled; }
    bool IsFeatureUsed(FeatureName name) const { return shaderFeatures.at(name).isUsed; }
    int32_t GetFeatureLodImpact(FeatureName name) const { return shaderFeatures.at(name).lodImpact; }
    int32_t GetFeatureQualityImpact(FeatureName name) const { return shaderFeatures.at(name).qualityImpact; }
    int32_t GetFeatureQualitySortingValue(FeatureName name) const;
    int32_t GetFallbackLodDifference(FeatureName name) const;
    int32_t MaxCurrentLod() const;  ///< of all that the material asks for
    bool GetFeatureToggleValue(FeatureName name) const;
    void SetFeatureToggleValue(FeatureName name, bool value);
    void SetKeyword(Material& material, FeatureName name) const;
    static void SetupMaterialWithBlendMode(Material& material, int32_t mode);
};

/// For tools that work on materials of the game's own shader.
class UniversalShaderUtility {
public:
    static constexpr std::string_view ShaderName = "CustomMobile/Universal";
    static constexpr std::string_view ShaderValue = "shader";  ///< the material's value that names it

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
