#include "game/world/spare/UniversalShaderUtility.h"
#include "platform/render/MeshView.h"
#include "tests/game/GameTest.h"

namespace Game {

using enum FeatureName;

class ShaderUtilityTest : public GameTest {
protected:
    std::string Used(const OrderedMap<std::string, Value>& values,
                     const platform::Color& color = {1, 0, 0, 1}) {
        auto material = std::make_shared<Material>();
        material->color = color;
        material->values = values;
        ShaderFeatureManager manager;
        manager.UpdateMaterialInstance(material);
        manager.SetAllKeywords();
        std::string used;
        for (auto& [name, feature] : manager.shaderFeatures) {
            EXPECT_EQ(material->values[feature.shaderKeyword].As<bool>(), feature.isUsed);
            if (feature.isUsed) used += feature.shaderKeyword + " ";
        }
        return used;
    }
};

TEST_F(ShaderUtilityTest, DropsTheLeastValuableFeaturesUntilTheCostFits) {
    OrderedMap<std::string, Value> all{{"_FeatureMask", 15.0f}, {"_LightMode", 3.0f}, {"_MainTex", "wood"},
                                       {"_BumpMap", "grain"},   {"_Cube", "sky"},     {"_LodLimit", 340.0f}};
    EXPECT_EQ(Used(all), "LIGHTING_BLINNPHONG USE_COLOR USE_TEXTURE USE_BUMPMAP USE_REFLECTIONS ");
    all["_LodLimit"] = 250.9f;
    EXPECT_EQ(Used(all), "LIGHTING_BLINNPHONG USE_COLOR USE_TEXTURE ");
    all["_LodLimit"] = 180.0f;
    EXPECT_EQ(Used(all), "LIGHTING_LAMBERT USE_COLOR USE_TEXTURE ");
}

TEST_F(ShaderUtilityTest, UsesOnlyWhatShows) {
    OrderedMap<std::string, Value> plain{{"_FeatureMask", 15.0f},
                                         {"_LightMode", 1.0f},
                                         {"_BumpMap", "grain"},
                                         {"_ReflMode", 1.0f},
                                         {"_LodLimit", 900.0f}};
    EXPECT_EQ(Used(plain, {1, 1, 1, 1}), "LIGHTING_VERTEXLIT USE_SKYBOX ");
}

TEST_F(ShaderUtilityTest, OnlyItsOwnShaderHasFeatures) {
    Material material;
    material.values["_FeatureMask"] = 2.0f;
    EXPECT_FALSE(UniversalShaderUtility::IsFeatureEnabled(material, FeatureFlags::MainTexture));
    EXPECT_EQ(log.Texts(LogLevel::Error).back(), "This material doesn't use mobile universal shader!");
    material.values["shader"] = std::string(UniversalShaderUtility::ShaderName);
    EXPECT_TRUE(UniversalShaderUtility::IsFeatureEnabled(material, FeatureFlags::MainTexture));
    EXPECT_FALSE(UniversalShaderUtility::IsFeatureEnabled(material, FeatureFlags::Color));
}

TEST_F(ShaderUtilityTest, FindsWhatMeshesBringAndWhatScenesPutOnThem) {
    auto brought = std::make_shared<Material>();
    brought->values["shader"] = std::string(UniversalShaderUtility::ShaderName);
    auto mesh = std::make_shared<Mesh>();
    mesh->materials = {std::make_shared<Material>(), brought};
    Resources::Current().Provide("scenes/Shop",
                                 R"({"objects": [{ "name": "Box", "components": [{ "Platform.MeshView": {
        "materials": [{ "name": "wood", "values": { "shader": "CustomMobile/Universal", "_LightMode": 3, "_LodLimit": 1.5 } }] } }] }]})");
    ASSERT_TRUE(World::Current().LoadNow("Shop"));
    for (int i = 0; i < 2; ++i) World::Current().Create("Door")->Add<MeshView>()->mesh = mesh;
    auto found = UniversalShaderUtility::FindAllValidMaterials();
    ASSERT_EQ(found.size(), 3u);
    EXPECT_EQ(found[0]->values["_LightMode"].As<int32_t>(), 3);
    EXPECT_EQ(found[1], found[2]) << "a change shows on both doors";
    found[1]->gloss = 1;
    EXPECT_EQ(brought->gloss, 0) << "other scenes have that mesh, too";
}

TEST_F(ShaderUtilityTest, BlendingDecidesWhetherOneSeesThrough) {
    Material material;
    for (auto [mode, queue, isSeeThrough] : {std::tuple{2, 3000, true}, {1, 2450, false}, {7, 2450, false}}) {
        ShaderFeatureManager::SetupMaterialWithBlendMode(material, mode);
        EXPECT_EQ(material.values["renderQueue"].As<int32_t>(), queue);
        EXPECT_EQ(material.isSeeThrough, isSeeThrough);
    }
}

}  // namespace Game
