#include "game/world/effects/ExtinguishableFire.h"
#include "game/world/weapons/GunAim.h"
#include "game/world/weapons/GunShoot.h"
#include "platform/device/Screen.h"
#include "platform/input/Input.h"
#include "platform/render/Camera.h"
#include "platform/render/Particles.h"
#include "tests/game/GameTest.h"

namespace Game {

class ShootingRangeTest : public GameTest {
protected:
    ShootingRangeTest() {
        auto& world = World::Current();
        auto eye = world.Create("Eye");
        eye->Add<Camera>();
        auto gun = world.Create("Gun", eye);
        aim = gun->Add<GunAim>();
        shoot = gun->Add<GunShoot>();
        shoot->gunEnd = gun;
        shoot->weaponRange = 20;
        shoot->metalHitEffect = Original("metal");
        shoot->woodHitEffect = Original("wood");
        shoot->waterLeakEffect = Original("leak");
        shoot->waterLeakExtinguishEffect = Original("jet");
        shoot->fleshHitEffects = {Original("flesh")};
        wall = world.Create("Wall");
        wall->SetPosition({0, 0, 10});
        wall->Add<Collider>()->size = {20, 20, 1};
    }
    static SceneObject* Original(const char* name) { return World::Current().CreateInactive(name); }

    std::string Marks() const {
        std::string names;
        for (auto mark : wall->Children()) names += mark->Name() + " ";
        return names;
    }

    Ref<GunAim> aim;
    Ref<GunShoot> shoot;
    Ref<SceneObject> wall;
};

TEST_F(ShootingRangeTest, LeavesAMarkThatFitsTheSurface) {
    constexpr std::pair<const char*, const char*> Cases[] = {
        {"Metal", "metal(Clone) "},
        {"Wood", "wood(Clone) "},
        {"WaterFilled", "leak(Clone) metal(Clone) "},
        {"WaterFilledExtinguish", "jet(Clone) metal(Clone) "},
        {"Character", "flesh(Clone) "},
        {"Chalk", ""},
        {"", ""},
    };
    for (auto [surface, marks] : Cases) {
        wall->Find<Collider>()->surface = surface;
        Input::Current().PointerDown(Screen::Current().Size() * 0.5f);
        Input::Current().PointerUp(Screen::Current().Size() * 0.5f);
        app.Advance(60ms);
        EXPECT_EQ(Marks(), marks) << surface;
        for (auto mark : wall->Children()) mark->Destroy();
        app.Advance(20ms);
    }
}

TEST_F(ShootingRangeTest, TheBorderItselfIsOutside) {
    aim->borderLeft = 100;
    for (auto [x, isOutside] : {std::pair{100.0f, true}, {101.0f, false}}) {
        Input::Current().PointerMove({x, 50});
        app.Advance(20ms);
        EXPECT_EQ(aim->GetIsOutOfBounds(), isOutside) << x;
    }
}

TEST_F(ShootingRangeTest, AFirePutOutBurnsAgainAfterEightSeconds) {
    auto object = World::Current().Create("Fire");
    auto fire = object->Add<ExtinguishableFire>();
    fire->fireParticleSystem = object->Add<Particles>();
    app.Advance(1s);
    EXPECT_TRUE(fire->m_isExtinguished);  // counts as extinguished while it still grows
    app.Advance(1100ms);
    EXPECT_FALSE(fire->m_isExtinguished);
    fire->Extinguish();
    fire->Extinguish();
    EXPECT_FALSE(fire->fireParticleSystem->IsPlaying());
    app.Advance(7900ms);
    EXPECT_FALSE(fire->fireParticleSystem->IsPlaying());
    app.Advance(300ms);
    EXPECT_TRUE(fire->fireParticleSystem->IsPlaying());
    EXPECT_TRUE(fire->m_isExtinguished);
    app.Advance(2s);
    EXPECT_FALSE(fire->m_isExtinguished);

    fire->Extinguish();
    app.Advance(1s);
    object->SetActive(false);
    object->SetActive(true);
    app.Advance(2100ms);
    EXPECT_TRUE(fire->fireParticleSystem->IsPlaying());
    EXPECT_FALSE(fire->m_isExtinguished);
}

}  // namespace Game
