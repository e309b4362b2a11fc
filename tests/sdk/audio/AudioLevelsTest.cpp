#include "platform/core/Clock.h"
#include "sdk/data/IDataService.h"
#include "tests/sdk/audio/AudioTest.h"

namespace Veltrane::Audio {
namespace {

class AudioLevelsTest : public AudioTest {
protected:
    /// Lets the time pass and returns the volume of the music; -1 unless exactly one sound plays.
    float Music(std::chrono::duration<double> after = 20ms) {
        app.Advance(after);
        return heard.size() == 1 ? heard[0].volume : -1;
    }
    void StartMusic() {
        Start();
        music = audio->Play("music");
        audio->MutedAllAudio.Add([this](bool isMuted) { events += isMuted ? "all " : "all! "; });
        audio->MutedAudioType.Add(
            [this](SoundType, bool isMuted) { events += isMuted ? "type " : "type! "; });
        audio->MutedAudioWithTag.Add(
            [this](const std::string& tag, bool isMuted) { events += tag + (isMuted ? " " : "! "); });
    }
    /// Restarts the program. Pausing it first saves the data.
    void Restart() {
        app.NotifyPause(true);
        app.NotifyPause(false);
        ForgetProcess();
        Start();
    }
    std::string Events() { return std::exchange(events, ""); }

    std::shared_ptr<ICoreAudioSource> music;
    std::string events;
    /// All ways to mute or unmute the music within a number of seconds.
    std::function<void(bool, float)> levels[4] = {
        [this](bool isMuted, float time) { audio->SetMute(isMuted, time); },
        [this](bool isMuted, float time) { audio->SetMute(isMuted, SoundType::Music, time); },
        [this](bool isMuted, float time) { audio->SetMute(isMuted, "song", time); },
        [this](bool isMuted, float time) { audio->SetMuteTemporary(isMuted, time); },
    };
};

TEST_F(AudioLevelsTest, VolumesOfAllLevelsMultiply) {
    StartMusic();
    audio->SetVolume(0.5f);
    EXPECT_FLOAT_EQ(Music(), 0.5f);
    audio->SetVolume(0.5f, SoundType::Music);
    audio->SetVolume(0, SoundType::Voice);
    EXPECT_FLOAT_EQ(Music(), 0.25f);
    audio->SetVolume(0.5f, "song");
    EXPECT_FLOAT_EQ(Music(), 0.0625f) << "also its own";
    music->SetVolume(7);
    EXPECT_FLOAT_EQ(Music(), 0.125f);
    audio->SetVolume(-1, "song");
    EXPECT_EQ(audio->GetVolume("song"), 0);
    EXPECT_EQ(audio->GetVolume("another"), 1);
}

TEST_F(AudioLevelsTest, VolumesAndMutesOutliveTheProgram) {
    StartMusic();
    audio->SetVolume(0.3f);
    audio->SetVolume(0.4f, SoundType::Music);
    audio->SetVolume(0.6f, "song");
    audio->SetMute(true, SoundType::Voice);
    Restart();
    EXPECT_FLOAT_EQ(audio->GetVolume(), 0.3f);
    EXPECT_FLOAT_EQ(audio->GetVolume(SoundType::Music), 0.4f);
    EXPECT_FLOAT_EQ(audio->GetVolume("song"), 0.6f);
    EXPECT_TRUE(audio->IsMuted(SoundType::Voice));
    EXPECT_FALSE(audio->IsMuted());
    audio->Play("voice");
    app.Advance(20ms);
    EXPECT_EQ(heard.back(), (Heard{3, 0}));
    audio->SetMute(true);
    Restart();
    EXPECT_TRUE(audio->IsMuted());
}

TEST_F(AudioLevelsTest, AListenerMayUnmuteAtOnce) {
    StartMusic();
    audio->MutedAllAudio.Add([this](bool isMuted) {
        if (isMuted) audio->SetMute(false);
    });
    audio->MutedAudioType.Add([this](SoundType type, bool isMuted) {
        if (isMuted) audio->SetMute(false, type);
    });
    audio->MutedAudioWithTag.Add([this](const std::string& tag, bool isMuted) {
        if (isMuted) audio->SetMute(false, tag);
    });
    for (auto level : {0, 1, 2}) {
        levels[level](true, 0);
        EXPECT_EQ(Music(), 1) << level;
    }
    for (auto level : {0, 1}) {
        levels[level](true, 0.5f);
        EXPECT_EQ(Music(1s), 1) << level << " after a fade";
    }
}

TEST_F(AudioLevelsTest, WhatIsChosenAfterTheSaveDataWasClearedIsSaved) {
    StartMusic();
    audio->SetVolume(0.2f, SoundType::Voice);
    Core::Data->ClearAll();
    EXPECT_FLOAT_EQ(audio->GetVolume(SoundType::Voice), 0.2f);
    audio->SetVolume(0.3f);
    audio->SetVolume(0.4f, SoundType::Music);
    audio->SetMute(true);
    audio->SetMute(true, SoundType::Music);
    EXPECT_EQ(Events(), "all type ");
    audio->SetMute(false);
    audio->SetMute(false, SoundType::Music);
    EXPECT_FLOAT_EQ(Music(), 0.12f);
    audio->SetMute(true, "song");
    EXPECT_EQ(Music(), 0);
    audio->SetMute(true, SoundType::Sfx, 0.5f);
    app.Advance(1s);
    Restart();
    EXPECT_FLOAT_EQ(audio->GetVolume(), 0.3f);
    EXPECT_FLOAT_EQ(audio->GetVolume(SoundType::Music), 0.4f);
    EXPECT_TRUE(audio->IsMuted("song"));
    EXPECT_TRUE(audio->IsMuted(SoundType::Sfx));
    EXPECT_EQ(audio->GetVolume(SoundType::Voice), 1) << "chosen before";
}

TEST_F(AudioLevelsTest, MutesAtOnce) {
    StartMusic();
    struct Case {
        std::function<void(bool)> set;
        std::string muted, unmuted;
    } cases[] = {
        {[&](bool isMuted) { audio->SetMute(isMuted); }, "all ", "all! "},
        {[&](bool isMuted) { audio->SetMute(isMuted, SoundType::Music); }, "type ", "type! "},
        {[&](bool isMuted) { audio->SetMute(isMuted, "song"); }, "song ", "song! "},
        {[&](bool isMuted) { audio->SetMuteTemporary(isMuted); }, "", ""},
    };
    for (auto& [set, muted, unmuted] : cases) {
        set(true);
        EXPECT_EQ(Music(), 0) << muted;
        EXPECT_EQ(Events(), muted);
        set(false);
        EXPECT_EQ(Music(), 1) << muted;
        EXPECT_EQ(Events(), unmuted);
    }
}

TEST_F(AudioLevelsTest, SoundsComeBackWhateverListenersThrow) {
    StartMusic();
    auto fail = [](auto&&...) { throw std::runtime_error("listener"); };
    audio->MutedAllAudio.Add(fail);
    audio->MutedAudioType.Add(fail);
    for (auto time : {0.0f, 0.1f}) {
        for (auto isMuted : {true, false}) {
            audio->SetMute(isMuted, time);
            audio->SetMute(isMuted, SoundType::Music, time);
            EXPECT_EQ(Music(500ms), isMuted ? 0 : 1) << time;
        }
    }
}

TEST_F(AudioLevelsTest, MutedEffectsDontStartButMusicDoes) {
    Start();
    audio->SetMute(true);
    bool hasEnded = false;
    audio->Play("effect", [&] { hasEnded = true; });
    audio->Play("music");
    app.Advance(100ms);
    EXPECT_THAT(heard, ElementsAre(Heard{2, 0}));
    EXPECT_FALSE(hasEnded);
    EXPECT_EQ(Service().AudioSourcePool().Active(), 1);
    audio->SetMute(false);
    app.Advance(20ms);
    EXPECT_THAT(heard, ElementsAre(Heard{2, 1}));
}

TEST_F(AudioLevelsTest, FadesOutAndIn) {
    StartMusic();
    Clock::Current().SetScale(0);
    struct Case {
        std::function<void(bool)> set;
        std::string muted, unmuted;
        bool fadesOwnVolume = false;
    } cases[] = {
        {[&](bool isMuted) { audio->SetMute(isMuted, 1); }, "all ", "all! "},
        {[&](bool isMuted) { audio->SetMute(isMuted, SoundType::Music, 1); }, "type ", "type! "},
        {[&](bool isMuted) { audio->SetMute(isMuted, "song", 1); }, "", "", true},
        {[&](bool isMuted) { audio->SetMuteTemporary(isMuted, 1); }, "", ""},
    };
    for (auto& [set, muted, unmuted, fadesOwnVolume] : cases) {
        auto half = fadesOwnVolume ? 0.25f : 0.5f;
        set(true);
        EXPECT_NEAR(Music(500ms), half, 0.05f) << muted;
        EXPECT_EQ(Events(), "");
        EXPECT_EQ(Music(600ms), 0) << muted;
        EXPECT_EQ(Events(), muted);
        set(false);
        EXPECT_EQ(Events(), unmuted) << "at once";
        EXPECT_NEAR(Music(500ms), half, 0.05f) << muted;
        EXPECT_EQ(Music(600ms), 1) << muted;
    }
}

TEST_F(AudioLevelsTest, WhatIsAskedForAtOnceEndsAFade) {
    StartMusic();
    for (auto& set : levels) {
        set(true, 1);
        EXPECT_LT(Music(500ms), 0.6f);
        set(false, 0);
        EXPECT_EQ(Music(), 1);
        EXPECT_EQ(Music(1s), 1);
        set(true, 1);
        EXPECT_EQ(Music(2s), 0);
        set(false, 0);
        EXPECT_EQ(Music(), 1) << "also after a whole fade";
        set(true, 0);
        set(false, 1);
        EXPECT_LT(Music(500ms), 0.6f);
        if (&set == std::end(levels) - 1) break;  // its second mute is another holder's
        set(true, 0);
        EXPECT_EQ(Music(), 0);
        EXPECT_EQ(Music(1s), 0);
        set(false, -1);
        EXPECT_EQ(Music(), 1);
    }
}

TEST_F(AudioLevelsTest, TemporaryMutesCount) {
    StartMusic();
    audio->SetMuteTemporary(false);
    audio->SetMuteTemporary(true, 0.5f);
    EXPECT_TRUE(audio->IsMuted());
    audio->SetMuteTemporary(true);
    EXPECT_GT(Music(100ms), 0.5f) << "the second one changes nothing";
    EXPECT_EQ(Music(500ms), 0);
    audio->SetMuteTemporary(false);
    EXPECT_EQ(Music(), 0);
    audio->SetMuteTemporary(false);
    EXPECT_EQ(Music(), 1);
}

/// The flags come back as they were saved, here never, and nothing else is left of a mute.
TEST_F(AudioLevelsTest, NoMuteIsHalfThereAfterARestart) {
    StartMusic();
    auto restart = [this] {
        Core::Deinitialize();
        Core::Initialize();
        audio = Core::Audio;
        audio->Play("music");
    };
    for (auto& set : levels) {
        for (auto time : {1.0f, 0.0f}) {
            set(true, time);
            EXPECT_LT(Music(500ms), 0.6f);
            restart();
            EXPECT_EQ(Music(), 1) << &set - levels << " in " << time;
            EXPECT_EQ(Music(1s), 1);
        }
    }
}

TEST_F(AudioLevelsTest, TheStopFinishesAFadeAndTheNextStartFadesBack) {
    StartMusic();
    audio->SetMute(true, SoundType::Music, 1);
    app.Advance(20ms);
    auto flag = AudioProperties::GetPersistentBoolProperty("AudioCoreMusicMute", false);
    Core::Deinitialize();
    EXPECT_TRUE(flag->Value());
    Core::Initialize();
    audio = Core::Audio;
    audio->SetMute(true, SoundType::Music);
    app.NotifyPause(true);
    app.NotifyPause(false);
    Core::Deinitialize();
    Core::Initialize();
    audio = Core::Audio;
    audio->Play("music");
    audio->SetMute(false, SoundType::Music, 1);
    EXPECT_NEAR(Music(500ms), 0.5f, 0.05f);
}

TEST_F(AudioLevelsTest, FadesWaitForSlowFrames) {
    StartMusic();
    audio->SetMute(true, 1);
    app.Advance(20ms);
    app.Time().Advance(300ms);
    EXPECT_GT(Music(), 0.9f);
}

TEST_F(AudioLevelsTest, SoundsFadeByThemselves) {
    Start();
    music = audio->FadeIn("music", 1);
    EXPECT_NEAR(Music(500ms), 0.5f, 0.05f);
    EXPECT_EQ(Music(600ms), 1);
    music->FadeOut(1);
    EXPECT_NEAR(Music(500ms), 0.5f, 0.05f);
    music->FadeIn(1);
    EXPECT_NEAR(Music(500ms), 0.5f, 0.05f);
    EXPECT_EQ(Music(1s), 1) << "as loud as before, and not stopped by the older fade";
    music->FadeOut(0.5f);
    app.Advance(600ms);
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_EQ(Service().AudioSourcePool().Active(), 0);
    audio->FadeIn("music", 0)->FadeOut(0);
    app.Advance(20ms);
    EXPECT_THAT(heard, IsEmpty());
}

}  // namespace
}  // namespace Veltrane::Audio
