#include <gtest/gtest.h>

#include "platform/files/Files.h"
#include "platform/models/BlendShapes.h"
#include "platform/models/ModelView.h"
#include "platform/render/Light.h"
#include "platform/render/SkinnedView.h"
#include "tests/support/TestApp.h"

using namespace platform;

class ModelViewTest : public testing::Test {
protected:
    ModelViewTest() {
        for (std::string name : {"sedan", "sedan_far", "man", "man_far", "woman", "pistol"}) {
            Resources::Current().Provide("models/" + name, Files::ReadText("assets/models/" + name + ".glb"));
        }
    }
    ModelView& Add(const std::string& model) {
        auto view = World::Current().Create("Object")->Add<ModelView>();
        view->Show(Resources::Current().LoadModel(model));
        return *view;
    }
    static Color Shown(const SceneObject& object, std::string_view material) {
        auto view = object.Find<MeshView>();
        auto& given = view->mesh->materials;
        for (size_t i = 0; i < given.size(); ++i) {
            if (given[i]->name != material) continue;
            return i < view->materials.size() && view->materials[i] ? view->materials[i]->color
                                                                    : given[i]->color;
        }
        ADD_FAILURE() << "no material " << material;
        return {};
    }

    TestApp app;
};

TEST_F(ModelViewTest, ManyAreReadAtOnceAndShared) {
    auto& resources = Resources::Current();
    std::vector<std::string> paths{"models/nobody"};
    for (int i = 0; i < 50; ++i) {
        paths.push_back("crowd/" + std::to_string(i));
        resources.Provide(paths.back(),
                          Files::ReadText(i % 2 ? "assets/models/man.glb" : "assets/models/pistol.glb"));
    }
    auto loaded = resources.LoadModels(paths);
    ASSERT_EQ(loaded.size(), paths.size());
    EXPECT_FALSE(loaded[0]);
    for (int i = 0; i < 50; ++i) {
        EXPECT_EQ(loaded[i + 1]->Find("spine") != nullptr, i % 2 == 1);
        EXPECT_EQ(resources.LoadModel(paths[i + 1]), loaded[i + 1]);
    }
}

TEST_F(ModelViewTest, ASceneFilePositionsColoursAndExtendsAModel) {
    Resources::Current().Provide("scenes/Yard", R"({ "objects": [{ "name": "Taxi", "position": [5, 0, 0],
        "components": [{ "Platform.ModelView": { "model": "models/sedan", "colors": { "paint": [1, 0.8, 0] },
                                                 "hiddenWithin": 9 } }],
        "children": [{ "name": "wheel_fl", "components": [{ "Platform.Light": {} }] }] }] })");
    ASSERT_TRUE(World::Current().LoadNow("Yard"));
    auto taxi = World::Current().FindByName("Taxi");
    auto wheel = taxi->FindChild("wheel_fl");
    EXPECT_TRUE(wheel->Find<Light>());
    auto isWheel = [](auto& part) { return part->Name() == "wheel_fl"; };
    EXPECT_EQ(std::ranges::count_if(taxi->Children(), isWheel), 1) << "the given wheel is no second one";
    EXPECT_NEAR(wheel->Position().x, 5 - 0.815f, 0.001f);
    EXPECT_TRUE(wheel->Find<MeshView>()->farMesh);
    EXPECT_EQ(wheel->Find<MeshView>()->hiddenWithin, 9);
    EXPECT_EQ(Shown(*taxi, "paint"), (Color{1, 0.8f, 0, 1}));
    EXPECT_EQ(Shown(*taxi->FindChild("door_fl"), "paint"), (Color{1, 0.8f, 0, 1}));

    auto& other = Add("models/sedan");
    EXPECT_NE(Shown(other.Owner(), "paint"), (Color{1, 0.8f, 0, 1}));
    EXPECT_EQ(other.model, taxi->Find<ModelView>()->model) << "read once";

    auto copy = World::Current().Copy(*taxi);
    EXPECT_EQ(copy->Children().size(), taxi->Children().size());
    EXPECT_EQ(copy->FindAllBelow<MeshView>().size(), taxi->FindAllBelow<MeshView>().size());
    EXPECT_EQ(Shown(*copy, "paint"), (Color{1, 0.8f, 0, 1}));
    copy->Find<ModelView>()->SetColor("paint", {0, 0, 1, 1});
    EXPECT_EQ(Shown(*taxi, "paint"), (Color{1, 0.8f, 0, 1}));
}

TEST_F(ModelViewTest, SkinStandsAsModelledWhileItsBonesRest) {
    auto& person = Add("models/man");
    for (auto model : {"models/man", "models/woman"}) {
        person.Show(Resources::Current().LoadModel(model));
        auto views = person.Owner().FindAllBelow<SkinnedView>();
        ASSERT_EQ(views.size(), 1u) << "the one before is gone";
        ASSERT_EQ(views[0]->bones.size(), 24u);
        for (auto& mesh : {views[0]->mesh, views[0]->farMesh}) {
            if (!mesh) continue;
            ASSERT_EQ(mesh->skin.size(), mesh->vertices.size());
            for (size_t i = 0; i < mesh->vertices.size(); ++i) {
                Vector3 at;
                for (int k = 0; k < 4; ++k) {
                    auto bone = mesh->skin[i].bones[k];
                    auto toWorld = views[0]->bones[bone]->ToWorld() * mesh->toBones[bone];
                    at = at + toWorld.Apply(mesh->vertices[i].position) * mesh->skin[i].weights[k];
                }
                ASSERT_LT((at - mesh->vertices[i].position).Length(), 0.001f);
            }
        }
    }
}

TEST_F(ModelViewTest, HasNoPartsBeforeItIsCreated) {
    auto object = World::Current().CreateInactive("Later");
    auto view = object->Add<ModelView>();
    view->model = Resources::Current().LoadModel("models/man");
    EXPECT_FALSE(view->Part("hand_r"));
    object->SetActive(true);
    EXPECT_TRUE(view->Part("hand_r"));
}

TEST_F(ModelViewTest, WhatIsHeldStaysInTheHand) {
    Resources::Current().Provide("scenes/Duty", R"({ "objects": [{ "name": "Officer", "position": [5, 0, 0],
        "components": [{ "Platform.ModelView": { "model": "models/man" } }],
        "children": [{ "name": "Pistol", "components": [{ "Platform.ModelView": { "model": "models/pistol" } },
                                                        { "Platform.Held": { "by": "hand_r" } }] }] }] })");
    ASSERT_TRUE(World::Current().LoadNow("Duty"));
    auto pistol = World::Current().FindByName("Pistol");
    auto hand = World::Current().FindByName("Officer")->Find<ModelView>()->Part("hand_r");
    ASSERT_TRUE(hand);
    EXPECT_EQ(pistol->Parent(), hand);
    EXPECT_LT((pistol->Position() - Vector3{5, 0, 0}).Length(), 0.001f) << "as modelled, at first";
    auto before = hand->ToWorld().Inverse().Apply(pistol->Position());
    hand->Parent()->SetLocalEuler({70, 0, 0});
    EXPECT_LT((hand->ToWorld().Inverse().Apply(pistol->Position()) - before).Length(), 0.001f);
    EXPECT_GT((pistol->Position() - Vector3{5, 0, 0}).Length(), 0.1f);
}

TEST_F(ModelViewTest, AMeshBlendsIntoItsOtherForms) {
    auto mesh = std::make_shared<Mesh>();
    mesh->vertices = {{{0, 0, 0}, {0, 1, 0}}, {{1, 0, 0}, {0, 1, 0}}};
    auto model = std::make_shared<Model>();
    model->parts.emplace_back();
    model->parts[0].mesh = mesh;
    model->parts[0].blendShapes = {{{{}, {0, 2, 0}}, {{}, {}}}};
    auto view = World::Current().Create("Truck")->Add<ModelView>();
    view->Show(model);
    auto shown = view->Owner().FindBelow<MeshView>();
    auto heap = shown->Owner().Add<BlendShapes>();
    heap->SetWeight(0, 50);
    EXPECT_EQ(shown->mesh->vertices[1].position, (Vector3{1, 1, 0}));
    heap->SetWeight(0, 0);
    heap->SetWeight(3, 100);  // there is no shape 3
    EXPECT_EQ(shown->mesh->vertices[1].position, (Vector3{1, 0, 0}));
    // The shared mesh is unchanged: other objects show it, too.
    EXPECT_EQ(mesh->vertices[1].position, (Vector3{1, 0, 0}));

    auto longer = std::make_shared<Mesh>(*mesh);
    longer->vertices[1].position = {5, 0, 0};
    model = std::make_shared<Model>(*model);
    model->parts[0].mesh = longer;
    view->Show(model);
    heap->SetWeight(0, 50);
    EXPECT_EQ(heap->Find<MeshView>()->mesh->vertices[1].position, (Vector3{5, 1, 0}));
    view->Show(nullptr);
    heap->SetWeight(0, 100);  // must not crash: no model is shown
}
