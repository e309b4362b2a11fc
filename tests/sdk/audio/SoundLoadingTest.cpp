#include "platform/bundles/Bundle.h"
#include "sdk/audio/SupportedSoundFileTypes.h"
#include "tests/sdk/audio/AudioTest.h"
#include "tests/support/BundleFile.h"

namespace Veltrane::Audio {
namespace {

class SoundLoadingTest : public AudioTest {
protected:
    std::shared_ptr<Bundle> MakeBundle(const std::string& rain) {
        auto file = Files::Current().Roots().cache / "weather.zip";
        Files::MakeFolder(file.parent_path());
        WriteBundle(file, "",
                    {{"assets/sounds/rain.ogg", rain},
                     {"assets/readme.txt", "?"},
                     {"assets/sounds/wind.ogg", MakeWave(std::vector<int16_t>(32000), 1, 64000)}});
        auto loading = Bundle::Load(file);
        WaitFor([&] { return loading.IsDone(); });
        return loading.Result();
    }
    std::string rain = MakeWave(std::vector<int16_t>(8000), 1, 16000);

    void StartWithBundle() {
        Start(R"("soundsData": [
            { "key": "wind", "pathToAudioFile": "Sounds/Wind.ogg", "soundSource": "AssetBundle" },
            { "key": "rain", "pathToAudioFile": "Sounds/Rain.ogg", "soundSource": "AssetBundle" },
            { "key": "elsewhere", "pathToAudioFile": "Sounds/Hail.ogg", "soundSource": "AssetBundle" },
            { "key": "a", "pathToAudioFile": "a" }])");
    }
    /// Runs until the condition holds, at most ten seconds: sounds load on other threads.
    template <class Condition>
    void WaitFor(Condition condition) {
        auto end = std::chrono::steady_clock::now() + 10s;
        while (!condition() && std::chrono::steady_clock::now() < end) app.Advance(1ms);
    }

    std::vector<IAudioService::LoadedKeys> answers;
    std::function<void(const IAudioService::LoadedKeys&)> answer = [this](auto& keys) {
        answers.push_back(keys);
    };
};

TEST_F(SoundLoadingTest, PlaysFromStreamingAssets) {
    auto folder = Files::Current().Roots().streamingAssets;
    std::vector<int16_t> samples(8000);
    Files::Write(folder / "long.wav", MakeWave(samples, 1, 16000));
    Start(
        R"("soundsData": [{ "key": "long", "pathToAudioFile": "long.wav", "soundSource": "StreamingAssets" },
                            { "key": "missing", "pathToAudioFile": "missing.wav", "soundSource": "StreamingAssets" },
                            { "key": "a", "pathToAudioFile": "a" }],
             "soundGroupsData": [{ "groupKey": "all", "sequenceOfPlay": 3,
                                   "soundsKeys": { "keys": ["missing", "a", "missing", "long"] } }])");
    auto sound = audio->Play("long");
    EXPECT_FALSE(sound->Clip());
    WaitFor([&] { return sound->IsPlaying(); });
    EXPECT_TRUE(sound->IsPlaying());

    auto faded = audio->FadeIn("long", 1);
    WaitFor([&] { return faded->IsPlaying(); });
    EXPECT_LT(faded->Volume(), 0.2f);

    audio->Play("missing");
    WaitFor([&] { return log.Count(LogLevel::Error) > 0; });
    app.Advance(2s);
    EXPECT_EQ(Service().AudioSourcePool().Active(), 0);

    int ended = 0;
    auto sequence = audio->Play("all", [&] { ++ended; });
    WaitFor([&] { return sequence->Key() == "a" && sequence->IsPlaying(); });
    EXPECT_EQ(sequence->Key(), "a");
    WaitFor([&] { return ended > 0; });
    EXPECT_EQ(sequence->Key(), "long");
    EXPECT_EQ(ended, 1);
}

TEST_F(SoundLoadingTest, WhatIsStoppedBeforeItIsLoadedIsNotHeard) {
    std::vector<int16_t> samples(8000);
    Files::Write(Files::Current().Roots().streamingAssets / "long.wav", MakeWave(samples, 1, 16000));
    Start(R"("soundsData": [{ "key": "long", "pathToAudioFile": "long.wav",
                              "soundSource": "StreamingAssets" }])");
    int ended = 0;
    audio->Play("long", [&] { ++ended; })->Stop();
    audio->FadeIn("long", 1, [&] { ++ended; })->Stop();
    WaitFor([&] { return ended == 2 || !heard.empty(); });
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_EQ(Service().AudioSourcePool().Active(), 0);

    auto own = audio->GetAudioSource("long");
    own->Stop();
    WaitFor([&] { return own->Clip() != nullptr; });
    own->Play();
    app.Advance(20ms);
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(SoundLoadingTest, PlaysWhatABundleBrought) {
    StartWithBundle();
    audio->Play("wind");
    EXPECT_TRUE(
        log.Has(LogLevel::Error,
                "You're trying to load a sound from the AssetBundle, but it appears that you forgot to load "
                "the Asset Bundle first. Requested asset: 'Sounds/Wind.ogg'."));
    auto bundle = MakeBundle(rain);
    auto keys = audio->LoadAssetBundleSounds(bundle);
    ASSERT_TRUE(keys);
    EXPECT_THAT(*keys, ElementsAre("rain", "wind"));
    audio->Play("wind");
    audio->Play("elsewhere");
    app.Advance(20ms);
    EXPECT_THAT(heard, ElementsAre(Heard{4, 1}));

    EXPECT_FALSE(audio->LoadAssetBundleSounds(bundle));
    EXPECT_TRUE(
        log.Has(LogLevel::Error,
                "You are trying to load sound(s) that are already loaded. Please check your configuration. "
                "Duplicated keys: rain, wind."));
    audio->UnloadAssetBundleSounds(std::vector<std::string>{"rain"});
    audio->UnloadAssetBundleSounds(std::vector<std::string>{});
    EXPECT_TRUE(log.Has(LogLevel::Warning, "No sounds to unload!"));
    audio->Play("rain");
    EXPECT_EQ(Service().AudioSourcePool().Active(), 1);
}

TEST_F(SoundLoadingTest, LoadsABundleAsAWholeOrNotAtAll) {
    StartWithBundle();
    auto broken = MakeBundle("no sound");
    EXPECT_FALSE(audio->LoadAssetBundleSounds(broken));
    EXPECT_FALSE(audio->LoadAssetBundleSounds(nullptr));
    audio->LoadAssetBundleSoundsAsync(broken, answer);
    WaitFor([&] { return !answers.empty(); });
    EXPECT_THAT(answers, ElementsAre(std::nullopt));
    EXPECT_TRUE(Service().BundleSounds().IsEmpty());

    answers.clear();
    auto bundle = MakeBundle(rain);
    for (int i = 0; i < 2; ++i) audio->LoadAssetBundleSoundsAsync(bundle, answer);
    WaitFor([&] { return answers.size() == 2; });
    ASSERT_EQ(answers.size(), 2u);
    EXPECT_EQ(answers[0], (std::vector<std::string>{"rain", "wind"}));
    EXPECT_EQ(answers[1], std::nullopt) << "it waited, and all its sounds are there already";
}

TEST(SupportedSoundFileTypesTest, NumbersTypesByExtension) {
    EXPECT_EQ(SupportedSoundFileTypes::GetAudioType("a.b/sound.ogg"), 14);
    EXPECT_EQ(SupportedSoundFileTypes::GetAudioType("sound.OGG"), 0);
    EXPECT_EQ(SupportedSoundFileTypes::GetAudioType("folder.wav/sound"), 0);
}

}  // namespace
}  // namespace Veltrane::Audio
