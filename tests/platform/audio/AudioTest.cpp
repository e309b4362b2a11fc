#include <gmock/gmock.h>

#include "platform/audio/Audio.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

class AudioTest : public testing::Test {
protected:
    /// What a loudspeaker was last told to play.
    struct Ear : AudioOutput {
        Ear(std::vector<Sound*>& heard, float& volume) : heard(heard), volume(volume) {}
        void Update(std::span<Sound* const> playing, const Listener& listener) override {
            heard.assign(playing.begin(), playing.end());
            volume = listener.volume;
        }
        std::vector<Sound*>& heard;
        float& volume;
    };

    AudioTest() { audio.SetOutput(std::make_unique<Ear>(heard, volume)); }

    void Pass(Ticks by) {
        time.Advance(by);
        audio.Update();
    }

    static std::shared_ptr<Clip> MakeClip(int seconds) {
        return std::make_shared<Clip>(std::vector<int16_t>(size_t(seconds) * 2000), 2, 1000);
    }

    ManualTime time;
    Clock clock{time};
    Audio audio{clock};
    std::vector<Sound*> heard;
    float volume = 1;
    Sound sound;
};

TEST_F(AudioTest, RunsWithTimeAndEndsWithItsClip) {
    sound.clip = MakeClip(2);
    time.Advance(5s);  // time before Play() is not part of the playback
    sound.Play();
    Pass(1500ms);
    EXPECT_TRUE(sound.IsPlaying());
    EXPECT_FLOAT_EQ(sound.Time(), 1.5f);
    EXPECT_THAT(heard, testing::ElementsAre(&sound));
    Pass(1s);
    EXPECT_FALSE(sound.IsPlaying());
    EXPECT_THAT(heard, testing::IsEmpty());
    sound.Play();
    Pass(500ms);
    EXPECT_FLOAT_EQ(sound.Time(), 0.5f);
}

TEST_F(AudioTest, IsSilentWhileAnybodyHoldsThat) {
    audio.listener.volume = 0.5f;
    SilenceHold setting;
    setting.Take();
    Pass(1s);
    EXPECT_EQ(volume, 0);
    setting.Release();
    Pass(1s);
    EXPECT_EQ(volume, 0.5f);
}

TEST_F(AudioTest, GoesOnWhereItPaused) {
    sound.clip = MakeClip(5);
    sound.Play();
    Pass(1s);
    sound.Pause();
    Pass(3s);
    sound.Play();
    Pass(1s);
    EXPECT_FLOAT_EQ(sound.Time(), 2);
    sound.Stop();
    EXPECT_EQ(sound.Time(), 0);
}

TEST_F(AudioTest, LoopsForwardsAndBackwards) {
    sound.clip = MakeClip(2);
    sound.loops = true;
    sound.Play();
    Pass(5s);
    EXPECT_FLOAT_EQ(sound.Time(), 1);
    sound.pitch = -2;
    Pass(1s);
    EXPECT_FLOAT_EQ(sound.Time(), 1);
    sound.loops = false;
    Pass(1s);
    EXPECT_FALSE(sound.IsPlaying());
}

TEST_F(AudioTest, StandsStillAndSilentWhileTheApplicationIsPaused) {
    sound.clip = MakeClip(3);
    sound.Play();
    time.Advance(1s);
    audio.SetPaused(true);
    EXPECT_THAT(heard, testing::IsEmpty());  // without a further frame: none may come
    time.Advance(10s);
    audio.SetPaused(false);
    EXPECT_THAT(heard, testing::ElementsAre(&sound));
    Pass(1s);
    EXPECT_FLOAT_EQ(sound.Time(), 2);
}

TEST_F(AudioTest, WhatIgnoresThePausedListenerGoesOn) {
    Sound other;
    for (auto each : {&sound, &other}) {
        each->clip = MakeClip(3);
        each->Play();
    }
    other.ignoresPause = true;
    audio.isListenerPaused = true;
    Pass(1s);
    EXPECT_THAT(heard, testing::ElementsAre(&other));
    audio.isListenerPaused = false;
    Pass(1s);
    EXPECT_FLOAT_EQ(sound.Time(), 1);
    EXPECT_FLOAT_EQ(other.Time(), 2);
}

TEST_F(AudioTest, GetsSofterWithDistance) {
    struct Case {
        Falloff falloff;
        float near, far, away, loudness;
    } cases[] = {{Falloff::Halving, 2, 8, 1, 1},       {Falloff::Halving, 2, 8, 4, 0.5f},
                 {Falloff::Halving, 2, 8, 100, 0.25f}, {Falloff::Halving, 0, 8, 4, 0.25f},
                 {Falloff::Straight, 2, 6, 1, 1},      {Falloff::Straight, 2, 6, 4, 0.5f},
                 {Falloff::Straight, 2, 6, 100, 0},    {Falloff::Straight, 2, 2, 3, 0}};
    for (auto& [falloff, near, far, away, loudness] : cases) {
        sound.falloff = falloff;
        sound.nearDistance = near;
        sound.farDistance = far;
        sound.position = {0, away, 0};
        sound.spatial = 1;
        EXPECT_FLOAT_EQ(sound.LoudnessFor({}), loudness) << near << ' ' << far << ' ' << away;
        sound.spatial = 0;
        EXPECT_FLOAT_EQ(sound.LoudnessFor({}), 1);
    }
    sound.group = std::make_shared<MixerGroup>();
    sound.group->volume = 0.5f;
    EXPECT_FLOAT_EQ(sound.LoudnessFor({}), 0.5f);
}

TEST_F(AudioTest, SoundsAndAudioMayEndInAnyOrder) {
    auto clip = MakeClip(2);
    Sound outliving;
    outliving.clip = clip;
    {
        Audio shortLived(clock);
        Sound first;
        first.clip = clip;
        first.Play();
        outliving.Play();
    }
    EXPECT_FALSE(outliving.IsPlaying());
}

}  // namespace
}  // namespace platform
