#include "game/base/PlaySound.h"
#include "game/world/city/CityMap.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "game/world/weapons/Projectile.h"
#include "platform/physics/Body.h"
#include "platform/resources/Resources.h"
#include "platform/sounds/SoundSource.h"
#include "tests/game/town/TownTest.h"
#include "tests/support/Ear.h"

namespace Game {
namespace {

/// What the player hears when something happens to him, on an endless car park above the city.
class SoundsTest : public TownTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(app.Start("Workbench/Drive"));
        Pass(1s);
        ear.emplace();
        Place("Ground", {0, -0.5f, 0}, {3000, 1, 3000});
        player = Player::Instance->Get();
        player->Teleport(Above);
        player->Owner().SetRotation({});
        Pass(500ms);
    }
    void TearDown() override { ear.reset(); }

    void Place(const char* name, const Vector3& at, const Vector3& size) {
        auto thing = World::Current().CreateInactive(name);
        thing->SetPosition(Above + at);
        thing->Add<Collider>()->size = size;
        thing->SetActive(true);
    }
    SceneObject& Copy(const char* path, const Vector3& at) {
        auto copy = World::Current().Copy(*Resources::Current().LoadTemplate(path));
        copy->SetPosition(Above + at);
        copy->SetActive(true);
        Pass(500ms);
        return *copy;
    }
    SceneObject& Drive(const char* kind, const Vector3& at) {
        auto& car = Copy(kind, at);
        player->playerInteraction->GetInVehicle(car.Find<VehicleSync>());
        Pass(2s);
        ear->Forget();
        return car;
    }

    static constexpr Vector3 Above{0, 200, 0};
    WeakRef<Player> player;
    std::optional<Ear> ear;
};

TEST_F(SoundsTest, EachBlowIsHeardOnce) {
    auto& fists = *player->Find<MMAModule>();
    fists.ThrowSinglePunch();
    Pass(1s);
    EXPECT_EQ(ear->Count("sounds/swing"), 1);
    EXPECT_EQ(ear->Count("sounds/punch"), 0) << "it hit nobody";

    ear->Forget();
    auto& victim = *Copy("People/Target", {0, 0, 1.2f}).Find<Health>();
    fists.ThrowSinglePunch();
    Pass(1s);
    EXPECT_LT(victim.currentHealth, 100);
    EXPECT_EQ(ear->Count("sounds/swing"), 0);
    EXPECT_EQ(ear->Count("sounds/punch"), 1);
}

TEST_F(SoundsTest, ATouchIsNoCrash) {
    Place("Wall", {0, 2, 30}, {20, 4, 1});
    auto& car = Drive("Game/Vehicles/Sedan", {0, 0.1f, 0});
    auto ram = [&](float speed) {
        ear->Forget();
        car.SetPosition(Above + Vector3{0, 0.1f, 10});  // first moves away from the wall
        Pass(200ms);
        car.SetPosition(Above + Vector3{0, 0.1f, 27});
        car.Find<Body>()->SetVelocity({0, 0, speed});
        Pass(1s);
        return ear->Loudest("sounds/crash");
    };
    auto touch = ram(4), crash = ram(15);
    EXPECT_GT(touch, 0);
    EXPECT_GT(crash, 2 * touch);
}

TEST_F(SoundsTest, ABulletIntoACarIsNoCrashButItsExplosionBangs) {
    auto& car = *Copy("Game/Vehicles/Sedan", {0, 0.1f, 6}).Find<VehicleHealth>();
    auto hit = [&](auto&& harm) {
        Pass(1s);
        ear->Forget();
        harm();
        Pass(100ms);
        return ear->Loudest("sounds/crash");
    };
    auto crash = hit([&] { car.TakeDamage(1, false, false); });
    auto bullet = hit([&] { Projectile().TakeDamageVehicle(car, 1, false); });
    EXPECT_GT(bullet, 0);
    EXPECT_LE(bullet, crash / 2);
    hit([&] { car.TakeDamage(1000, false, false); });
    EXPECT_EQ(ear->Count("sounds/explosion"), 1);
}

TEST_F(SoundsTest, TheHornOfACarThatWasHitSoundsAtTheCar) {
    auto horn = [&](float distance) {
        auto& car = *Copy("Game/Vehicles/Sedan", {0, 0.1f, distance}).Find<VehicleHealth>();
        ear->Forget();
        for (int hits = 0; hits < 2000; ++hits)
            car.TakeDamage(0, false, false, 0);  // one hit in a hundred sounds the horn
        Pass(100ms);
        return ear->Loudest("sounds/horn");
    };
    auto near = horn(6), far = horn(80);
    EXPECT_GT(far, 0);
    EXPECT_GT(near, 4 * far);
}

TEST_F(SoundsTest, ACarThatFallsIntoTheSeaSplashesOnce) {
    auto& car = Drive("Game/Vehicles/Sedan", {0, 0.1f, 0});
    auto& map = CityMap::Current();
    Place("Bed", {0, map.bed - Above.y - 0.5f, 5000}, {500, 1, 500});
    car.SetPosition({0, map.water + 3, 5000});
    Pass(5s);
    EXPECT_EQ(ear->Count("sounds/splash"), 1);
}

TEST_F(SoundsTest, WhatFallsTogetherIsHeardOnce) {
    auto fall = [](float place, float volume = 1) {
        auto chair = World::Current().Create("Chair");
        chair->SetPosition(Above + Vector3{place, 0, 0});
        PlaySound("default_hit", chair, volume);
    };
    ear->Forget();
    fall(1, 0.5f);
    fall(2, 0.5f);
    Pass(20ms);
    fall(3, 0.2f);
    Pass(20ms);
    EXPECT_EQ(ear->Count("sounds/bricks"), 1);
    fall(4);  // louder than before, so it must be heard
    fall(40);
    Pass(100ms);
    fall(1);
    Pass(20ms);
    EXPECT_EQ(ear->Count("sounds/bricks"), 4);
}

TEST_F(SoundsTest, AnEngineSoundsHigherTheFasterTheCarIs) {
    auto& car = Drive("Game/Vehicles/Sedan", {0, 0.1f, 0});
    auto pitch = [&] {
        float highest = 0;
        for (auto sound : car.FindAllBelow<SoundSource>()) highest = std::max(highest, sound->pitch);
        return highest;
    };
    auto standing = pitch();
    car.Find<Body>()->SetVelocity({0, 0, 15});
    Pass(500ms);
    EXPECT_GT(pitch(), standing);
}

TEST_F(SoundsTest, TheTrafficHasEngines) {
    constexpr Vector3 AtAStreet{-161, 0.15f, 5};
    player->Teleport(AtAStreet);
    ear->Forget();
    Pass(30s);
    auto heard = 0;
    for (auto kind : {"", "_truck", "_sports"}) heard += ear->Count(Format("sounds/engine{0}_loop", kind));
    EXPECT_GT(heard, 0);
}

}  // namespace
}  // namespace Game
