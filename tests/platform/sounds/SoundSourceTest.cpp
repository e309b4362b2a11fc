#include <gmock/gmock.h>
#include <numbers>

#include "platform/desktop/Loudspeaker.h"
#include "platform/render/Camera.h"
#include "platform/scene/SceneObject.h"
#include "platform/sounds/SoundSource.h"
#include "tests/support/TestApp.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

constexpr int Rate = 24000;

/// What arrives in the listener's ears.
class SoundSourceTest : public testing::Test {
protected:
    struct Level {
        float left = 0, right = 0;
        float Both() const { return std::hypot(left, right); }
    };

    SoundSourceTest() {
        auto recording = std::make_unique<Recorder>(Rate);
        recorder = recording.get();
        Audio::Current().SetOutput(std::move(recording));
        World::Current().Create("Head")->Add<Ears>();

        std::vector<int16_t> samples;
        for (int i = 0; i < Rate; ++i) {
            samples.push_back(int16_t(8000 * std::sin(2 * std::numbers::pi * 500 * i / Rate)));
        }
        source = World::Current().Create("Horn")->Add<SoundSource>();
        source->clip = std::make_shared<Clip>(std::move(samples), 1, Rate);
        source->loops = true;
        source->spatial = 1;
    }

    void Record(int frames, std::vector<float>& into) {
        for (int i = 0; i < frames; ++i) {
            app.Advance(20ms);
            auto samples = recorder->Record(Rate / 50);
            into.insert(into.end(), samples.begin(), samples.end());
        }
    }
    Level Hear() {
        std::vector<float> settling, samples;
        Record(5, settling);
        Record(10, samples);
        double left = 0, right = 0;
        for (size_t i = 0; i < samples.size(); i += 2) {
            left += samples[i] * samples[i];
            right += samples[i + 1] * samples[i + 1];
        }
        auto count = double(samples.size()) / 2;
        return {float(std::sqrt(left / count)), float(std::sqrt(right / count))};
    }

    TestApp app;
    Recorder* recorder;
    SoundSource* source;
};

TEST_F(SoundSourceTest, IsHeardFromItsPlace) {
    source->Owner().SetPosition({1, 0, 0});
    source->Play();
    auto right = Hear();
    EXPECT_GT(right.right, right.left * 3);
    source->Owner().SetPosition({-4, 0, 0});
    auto farLeft = Hear();
    EXPECT_GT(farLeft.left, farLeft.right * 3);
    EXPECT_LT(farLeft.left, farLeft.right * 5) << "the far ear hears it, too";
    EXPECT_NEAR(farLeft.Both(), right.Both() / 4, right.Both() * 0.02f);
}

TEST_F(SoundSourceTest, IsHeardWhereThePictureShowsIt) {
    auto camera = World::Current().Create("Camera")->Add<Camera>();
    camera->Owner().SetRotation(Quaternion::FromEuler({0, 180, 0}));
    source->Owner().SetPosition({1, 0, 0});
    source->Play();
    auto left = Hear();
    EXPECT_GT(left.left, left.right * 3);
    source->spread = 300;
    auto around = Hear();
    EXPECT_LT(around.left, around.right * 1.3f);
}

/// A driver's head is beside the middle of his car.
TEST_F(SoundSourceTest, TheNearerItIsTheMoreItIsInTheMiddle) {
    source->nearDistance = 4;
    source->Owner().SetPosition({0.4f, -0.5f, 0.3f});
    source->Play();
    auto engine = Hear();
    EXPECT_LT(engine.right, engine.left * 1.3f);
    EXPECT_LT(engine.left, engine.right * 1.01f);
    source->Owner().SetPosition({3.9f, 0, 0});
    auto beside = Hear();
    EXPECT_GT(beside.right, beside.left * 3);
}

TEST_F(SoundSourceTest, StopsWithoutAClick) {
    source->spatial = 0;
    auto sharpestTurn = [&](int frames) {  // the sharpest bend of the wave between neighbouring samples
        std::vector<float> samples;
        Record(frames, samples);
        float sharpest = 0;
        for (size_t i = 4; i < samples.size(); i += 2)
            sharpest = std::max(sharpest, std::abs(samples[i] - 2 * samples[i - 2] + samples[i - 4]));
        return sharpest;
    };
    for (int i = 0; i < 20; ++i) {
        source->SetTime(0.0137f * float(i));  // at any point of the wave
        source->Play();
        Hear();
        auto usual = sharpestTurn(3);
        source->Stop();
        EXPECT_LT(sharpestTurn(5), usual * 2) << i;
    }
}

TEST_F(SoundSourceTest, IsHigherWhileItComesCloser) {
    auto passages = [&](float speed) {  // counts how often the wave rises through zero, which tells its pitch
        source->doppler = 1;
        source->Owner().SetPosition({0, 0, 400});
        source->farDistance = 1;  // the same volume at any distance
        source->Play();
        std::vector<float> samples;
        int count = 0;
        for (int i = 0; i < 50; ++i) {
            source->Owner().SetPosition(source->Owner().Position() - Vector3{0, 0, speed * 0.02f});
            Record(1, samples);
        }
        for (size_t i = 2; i < samples.size(); i += 2) count += samples[i - 2] <= 0 && samples[i] > 0;
        return count;
    };
    EXPECT_NEAR(passages(0), 500, 5);
    EXPECT_NEAR(passages(34.3f), 500 / 0.9, 10);
    EXPECT_NEAR(passages(-34.3f), 500 / 1.1, 10);
}

TEST_F(SoundSourceTest, KeepsItsPitchWhenSomebodyIsPutElsewhere) {
    source->Owner().SetPosition({0, 0, 20});
    source->Play();
    for (auto moved : {World::Current().FindByName("Head"), &source->Owner()}) {
        Hear();
        moved->SetPosition(moved->Position() + Vector3{0, 0, 2});
        for (int frame = 0; frame < 3; ++frame) {
            app.Advance(20ms);
            EXPECT_EQ(source->HeardPitch(), 1) << moved->Name() << ' ' << frame;
        }
    }
}

TEST_F(SoundSourceTest, IsHeardAgainHoweverSoonItBeginsAnew) {
    std::vector<int16_t> shot(Rate);  // a bang, then silence
    auto bang = std::span(shot).first(Rate / 25);
    std::ranges::fill(bang, int16_t(20000));
    source->clip = std::make_shared<Clip>(std::move(shot), 1, Rate);
    source->loops = false;
    for (int i = 0; i < 4; ++i) {
        source->Stop();
        source->Play();
        std::vector<float> samples;
        Record(3, samples);
        EXPECT_GT(std::ranges::max(samples), 0.1f) << i;
        std::ranges::fill(bang, int16_t(0));  // the device plays its own copy from now on
    }
}

TEST_F(SoundSourceTest, GoesOnWithoutAGapWhenTheDeviceIsLate) {
    std::vector<float> samples;
    Record(5, samples);
    source->Play();
    Record(5, samples);
    app.Advance(301ms);  // the device plays nothing during this time
    samples.clear();
    Record(5, samples);
    auto swing = 2 * std::cos(2 * std::numbers::pi_v<float> * 500 / Rate);
    for (size_t i = 4; i < samples.size(); i += 2)
        ASSERT_NEAR(samples[i], swing * samples[i - 2] - samples[i - 4], 0.002f) << i;
}

TEST_F(SoundSourceTest, IsHeardFromWhereItIsMovedTo) {
    std::vector<int16_t> late(Rate);
    std::fill(late.begin() + Rate / 2, late.end(), int16_t(20000));
    source->clip = std::make_shared<Clip>(std::move(late), 1, Rate);
    source->Play();
    EXPECT_EQ(Hear().Both(), 0);
    source->SetTime(0.6f);
    EXPECT_GT(Hear().Both(), 0.1f);
}

TEST_F(SoundSourceTest, FallsSilentWithItsObject) {
    source->Play();
    EXPECT_GT(Hear().Both(), 0.1f);
    source->Owner().SetActive(false);
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_LT(Hear().Both(), 1e-4f);
}

}  // namespace
}  // namespace platform
