#include "game/world/spare/ClampSpeed.h"
#include "game/world/spare/DisableAfter.h"
#include "game/world/spare/ParticleMenu.h"
#include "game/world/spare/ProximityActivate.h"
#include "game/world/things/AnimationMove.h"
#include "game/world/things/DestroyByDistance.h"
#include "tests/game/world/bots/BotsTest.h"

namespace Game {
namespace {

using PropsTest = BotsTest;

TEST_F(PropsTest, ThingsEndWhenThePlayerIsFarOrTimeIsOver) {
    auto& hero = MakePlayer();
    Ref<SceneObject> litter = World::Current().Create("Litter"), lamp = World::Current().Create("Lamp");
    litter->Add<DestroyByDistance>();
    auto timer = lamp->Add<DisableAfter>();
    timer->SetEnabled(false);
    timer->disableTime = 2;
    timer->SetEnabled(true);
    app.Advance(1900ms);
    EXPECT_TRUE(litter && lamp->IsActive());
    hero.Owner().SetPosition({0, 0, 101});
    app.Advance(1100ms);
    EXPECT_FALSE(litter || lamp->IsActive());
}

TEST_F(PropsTest, ASwingComesBackForEver) {
    auto swing = World::Current().Create("Swing")->Add<AnimationMove>();
    swing->moveOffset = {0, 2, 0};
    for (auto height : {2.0f, 0.0f, 2.0f}) {
        app.Advance(1s);
        EXPECT_NEAR(swing->Owner().Position().y, height, 0.1f);
    }
    swing->Owner().SetActive(false);
    app.Advance(1s);
    swing->Owner().SetActive(true);
    for (auto height : {0.0f, 2.0f}) {
        app.Advance(1s);
        EXPECT_NEAR(swing->Owner().Position().y, height, 0.1f);
    }
}

TEST_F(PropsTest, OnlyTheFastAreSlowedDown) {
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

TEST_F(PropsTest, EffectsAreShownInACircle) {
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

TEST_F(PropsTest, ASignFadesInForWhoLooksAtIt) {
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

}  // namespace
}  // namespace Game
