#include <gtest/gtest.h>

#include "platform/physics/Collider.h"
#include "platform/render/Particles.h"
#include "tests/support/TestApp.h"

using namespace std::chrono_literals;

namespace platform {
namespace {

class ParticlesTest : public testing::Test {
protected:
    ParticlesTest() {
        auto object = World::Current().CreateInactive("Smoke");
        smoke = object->Add<Particles>();
        smoke->playsAtOnce = false;
        object->SetActive(true);
    }

    TestApp app;
    Particles* smoke;
};

TEST_F(ParticlesTest, FlyOutForTheDurationAndEndWithTheirLife) {
    smoke->isLooping = false;
    smoke->burst = 3;
    smoke->life = {0.5f, 0.5f};
    smoke->Play();
    EXPECT_EQ(smoke->Shown().size(), 3u);
    app.Advance(420ms);
    EXPECT_EQ(smoke->Shown().size(), 7u);  // ten more per second
    app.Advance(700ms);
    EXPECT_FALSE(smoke->IsPlaying());
    EXPECT_TRUE(smoke->IsAlive());
    app.Advance(500ms);
    EXPECT_FALSE(smoke->IsAlive());

    smoke->isLooping = true;
    smoke->Play();
    app.Advance(5s);
    EXPECT_TRUE(smoke->IsPlaying());
    smoke->Stop(true);
    EXPECT_FALSE(smoke->IsAlive());
}

TEST_F(ParticlesTest, FlyAlongTheObjectAndFall) {
    smoke->spread = 0;
    smoke->speed = {2, 2};
    smoke->fall = 10;
    smoke->life = {9, 9};
    smoke->burst = 1;
    smoke->rate = 0;
    smoke->Owner().SetLocalEuler({0, 90, 0});
    smoke->Play();
    app.Advance(1s);
    auto place = smoke->Shown()[0].place;
    EXPECT_NEAR(place.x, 2, 0.01f);
    EXPECT_NEAR(place.y, -5, 0.2f);
    EXPECT_NEAR(place.z, 0, 0.01f);
}

TEST_F(ParticlesTest, TellWhatTheyRunInto) {
    auto wall = World::Current().Create("Wall");
    wall->SetPosition({0, 0, 1.5f});
    wall->Add<Collider>();
    std::vector<ParticleHit> hits;
    smoke->Hit.Add([&](const ParticleHit& hit) {
        hits.push_back(hit);
        smoke->Stop(true);  // a handler may stop the particles
    });
    smoke->hits = true;
    smoke->burst = 4;
    smoke->rate = 0;
    smoke->spread = 0;
    smoke->speed = {2, 2};
    smoke->Play();
    app.Advance(400ms);
    EXPECT_TRUE(hits.empty());
    app.Advance(200ms);
    ASSERT_EQ(hits.size(), 4u);
    EXPECT_NEAR(hits[0].place.z, 1, 1e-3f);
    EXPECT_EQ(hits[0].object, wall);
    EXPECT_FALSE(smoke->IsAlive());
}

TEST_F(ParticlesTest, KeepTheirRateHoweverShortTheRounds) {
    smoke->duration = 0.1f;
    smoke->rate = 5;
    smoke->life = {9, 9};
    smoke->Play();
    app.Advance(4s);
    EXPECT_NEAR(smoke->Shown().size(), 20, 1);
}

}  // namespace
}  // namespace platform
