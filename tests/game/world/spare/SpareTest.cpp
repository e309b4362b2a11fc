#include "game/base/LocalizeString.h"
#include "game/world/companions/Companion.h"
#include "game/world/effects/WorldText.h"
#include "game/world/spare/CarNameInfo.h"
#include "game/world/spare/ClampSpeed.h"
#include "game/world/spare/DisableAfter.h"
#include "game/world/spare/ParticleMenu.h"
#include "game/world/spare/ProximityActivate.h"
#include "game/world/spare/ScaleButton.h"
#include "game/world/spare/SkinnedSurfaceScatter.h"
#include "game/world/spare/SpawnEffect.h"
#include "platform/canvas/TextBox.h"
#include "platform/core/Clock.h"
#include "platform/core/Random.h"
#include "platform/core/Text.h"
#include "platform/input/Input.h"
#include "platform/render/MeshView.h"
#include "platform/render/Scenery.h"
#include "sdk/localization/TextMesh.h"
#include "tests/game/world/bots/BotsTest.h"

namespace Game {
namespace {

using SpareTest = BotsTest;

TEST_F(SpareTest, ThingsGoWhenTheirTimeIsOver) {
    auto lamp = World::Current().Create("Lamp");
    auto timer = lamp->Add<DisableAfter>();
    timer->SetEnabled(false);
    timer->disableTime = 2;
    timer->SetEnabled(true);
    app.Advance(1900ms);
    EXPECT_TRUE(lamp->IsActive());
    app.Advance(200ms);
    EXPECT_FALSE(lamp->IsActive());
}

TEST_F(SpareTest, OnlyTheFastAreSlowedDown) {
    auto object = World::Current().Create("Ball");
    auto body = object->Add<Body>();
    body->hasWeight = false;
    object->Add<ClampSpeed>()->maxVelocityKMH = 36;
    for (auto [speed, left] : {std::pair(5.0f, 5.0f), {30, 10}}) {
        body->SetVelocity({0, 0, speed});
        app.Advance(20ms);
        EXPECT_NEAR(body->Velocity().z, left, 0.01f);
    }
}

TEST_F(SpareTest, EffectsAreShownInACircle) {
    auto menu = World::Current().Create("Menu")->Add<ParticleMenu>();
    for (auto name : {"Smoke", "Fire", "Sparks"}) {
        menu->particleSystems.emplace_back();
        menu->particleSystems.back().particleSystemGO = assets.LoadTemplate(std::string("effects/") + name);
    }
    app.Advance(20ms);
    for (auto [by, expected] : {std::pair(-1, "Sparks(Clone)"), {1, "Smoke(Clone)"}, {4, "Fire(Clone)"}}) {
        menu->Navigate(by);
        EXPECT_EQ(menu->currentGO->Name(), expected);
    }
}

TEST_F(SpareTest, ASignFadesInForWhoLooksAtIt) {
    auto eye = World::Current().Create("Eye"), board = World::Current().Create("Board");
    board->SetPosition({0, 0, 3});
    auto sign = World::Current().CreateInactive("Sign");
    auto text = board->Add<ElementGroup>();
    text->SetAlpha(0);
    auto activate = sign->Add<ProximityActivate>();
    activate->distanceActivator = board;
    activate->activator = eye;
    activate->target = text;
    activate->distance = 4;
    sign->SetActive(true);
    app.Advance(1100ms);
    EXPECT_EQ(text->Alpha(), 1);
    eye->SetRotation(Quaternion::FromEuler({0, 40, 0}));
    app.Advance(500ms);
    EXPECT_NEAR(text->Alpha(), 0.5f, 0.05f);
}

TEST_F(SpareTest, WhatAppearsShowsMoreAndMore) {
    auto ghost = World::Current().CreateInactive("Ghost");
    auto view = ghost->Add<MeshView>();
    ghost->Add<SpawnEffect>()->fadeIn = Curve({{0, 0}, {1, 1}});
    ghost->SetActive(true);
    Frustum frustum[] = {{Matrix4(), {}}};
    auto isSeen = [&] {
        std::vector<SeenView> seen;
        Scenery::Current().FindSeen(frustum, seen);
        return std::ranges::any_of(seen, [&](auto& each) { return each.view == view; });
    };
    EXPECT_FALSE(isSeen());
    app.Advance(1s);
    EXPECT_NEAR(view->presence, 0.5f, 0.1f);
    EXPECT_TRUE(isSeen());
    app.Advance(1s);
    EXPECT_NEAR(view->presence, 1, 0.01f);
}

TEST_F(SpareTest, GrowsOnceAndStops) {
    auto object = World::Current().Create("Button");
    auto button = object->Add<ScaleButton>();
    button->animCurve.keys = {{0, 2, 0, 0}};
    button->PlayOnce();
    app.Advance(1s);
    EXPECT_EQ(object->LocalScale().x, 2);
    app.Advance(600ms);
    EXPECT_FALSE(button->IsEnabled());
    button->Reset();
    EXPECT_EQ(object->LocalScale().x, 1);
}

TEST_F(SpareTest, StrewsOverASurfaceByItsSize) {
    auto object = World::Current().Create("Figure");
    auto scatter = object->Add<SkinnedSurfaceScatter>();
    Mesh mesh;
    for (auto& corner : {Vector3{0, 0, 0}, {0, 0, 1}, {1, 0, 0}, {10, 0, 0}, {10, 0, 3}, {13, 0, 0}})
        mesh.vertices.push_back({corner, {0, 1, 0}});
    mesh.indices = {0, 1, 2, 3, 4, 5};
    scatter->BuildTriangleCdf(mesh);
    Vector3 place, normal;
    for (auto [share, x] : {std::pair{0.05, 0.0f}, {0.2, 10.0f}}) {
        Random::Current().Script({share, 0, 0});
        scatter->SamplePointOnMesh(mesh, place, normal);
        EXPECT_EQ(place, (Vector3{x, 0, 0}));
        EXPECT_EQ(normal, (Vector3{0, 1, 0}));
    }
    mesh.indices = {0, 0, 0, 3, 3, 3};  // triangles without an area
    scatter->BuildTriangleCdf(mesh);
    Random::Current().Script({0.9, 0, 0});
    scatter->SamplePointOnMesh(mesh, place, normal);
    EXPECT_EQ(place, Vector3());
    mesh.indices.clear();
    scatter->BuildTriangleCdf(mesh);
    scatter->SamplePointOnMesh(mesh, place, normal);  // no point can be found, but nothing breaks
}

using TextsTest = GameTest;

TEST_F(TextsTest, OfEveryKindNameCarsAndCompanionsAndTheTimeScale) {
    constexpr std::string_view Scene = R"({"objects": [
        { "name": "Car", "components": [{ "Game.CarNameInfo": { "carNameText": "Text" } }],
          "children": [{ "name": "Text", "components": [{ "{0}": {} }] }] },
        { "name": "Dog", "components": [{ "Game.Companion": { "companionText": "Text" } }],
          "children": [{ "name": "Text", "components": [{ "{0}": {} }] }] },
        { "name": "Clock", "components": [{ "{0}": {} }, { "Game.AdjustTimeScale": {} }] }]})";
    auto textOn = [](const SceneObject& object) {
        if (auto box = object.Find<TextBox>()) return box->Text();
        if (auto standing = object.Find<WorldText>()) return standing->text;
        return object.Find<Veltrane::Localization::TextMesh>()->text;
    };
    for (auto kind : {"Platform.TextBox", "Game.WorldText", "Veltrane.Localization.TextMesh"}) {
        SCOPED_TRACE(kind);
        Resources::Current().Provide("scenes/Texts", Replaced(std::string(Scene), "{0}", kind));
        ASSERT_TRUE(World::Current().LoadNow("Texts"));
        auto car = World::Current().FindByName("Car"), dog = World::Current().FindByName("Dog");
        car->Find<CarNameInfo>()->SetUpCarNameText("Ox");
        EXPECT_EQ(textOn(*car->FindChild("Text")), "Ox");
        dog->Find<Companion>()->Follow(car, "Ida");
        EXPECT_EQ(textOn(*dog->FindChild("Text")), "Ida's companion");
        Input::Current().Scroll({0, -1});
        app.Advance(20ms);
        EXPECT_EQ(textOn(*World::Current().FindByName("Clock")), "Time Scale : 0.9");
        Clock::Current().SetScale(1);
    }
}

}  // namespace
}  // namespace Game
