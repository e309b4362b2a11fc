#include <set>

#include "sdk/audio/AudioCommands.h"
#include "sdk/config/ConfigTools.h"
#include "tests/sdk/audio/AudioTest.h"

namespace Veltrane::Audio {
namespace {

TEST_F(AudioTest, PlaysByKeyAndTellsTheEnd) {
    Start();
    int ended = 0;
    auto sound = audio->Play("effect", [&] { ++ended; });
    audio->Play("voice");
    app.Advance(500ms);
    EXPECT_THAT(heard, ElementsAre(Heard{1, 1}, Heard{3, 0.5}));
    EXPECT_EQ(ended, 0);
    app.Advance(600ms);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(sound->IsPlaying());
    sound->Play();
    sound->SetVolume(1);
    app.Advance(100ms);
    EXPECT_THAT(heard, ElementsAre(Heard{3, 0.5})) << "its source is another sound's by now";
}

TEST_F(AudioTest, RefusesWhatItCannotPlay) {
    Start();
    EXPECT_FALSE(audio->Play("nothing"));
    EXPECT_TRUE(
        log.Has(LogLevel::Error, "There is no sound with a key: 'nothing' in the Audio Config Node."));
    SceneObject* gone = nullptr;
    EXPECT_THROW(audio->Play("effect", gone), ArgumentError);
    EXPECT_TRUE(audio->FadeIn("effect", 1, gone));
    ConfigTools::ApplyPatch(R"({"audio":{"soundsData":{"0":null},"soundGroupsData":{"0":null}}})");
    EXPECT_FALSE(audio->Play("nothing"));
}

TEST_F(AudioTest, FollowsItsObjectAndEndsWithIt) {
    Start(R"("audio3DPoolSize": 1, "soundsData": [
        { "key": "horn", "pathToAudioFile": "a", "soundPlaybackData": { "loop": true, "spatialBlend": 1, "minDistance": 1 } }])");
    Ref<SceneObject> car = World::Current().Create("Car");
    car->SetPosition({5, 0, 0});
    int ended = 0;
    auto sound = audio->Play("horn", car, [&] { ++ended; });
    auto& pool = Service().Audio3DPool();
    EXPECT_EQ(pool.Active(), 1);
    car->SetPosition({10, 0, 0});
    app.Advance(100ms);
    EXPECT_THAT(heard, ElementsAre(Heard{1, 0.1f}));
    car->Destroy();
    app.Advance(100ms);
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(pool.Active(), 0);
    EXPECT_EQ(pool.ObjectsInUse().size(), 0u);

    Ref<SceneObject> other = World::Current().Create("Other");
    audio->Play("horn", other)->Stop();
    ASSERT_EQ(other->Children().size(), 1u);
    app.Advance(20ms);
    EXPECT_EQ(other->Children().size(), 0u) << "the carrier goes back to the pool";
}

TEST_F(AudioTest, SourcesAreUsedAgainAsGoodAsNew) {
    Start(R"("audioSourcePoolSize": 1, "soundsData": [{ "key": "a", "pathToAudioFile": "a" }])");
    auto first = audio->Play("a"), second = audio->Play("a");
    for (auto& sound : {first, second}) {
        sound->SetMute(true);
        sound->SetSpatialize(true);
        sound->SetIgnoreListenerPause(true);
        sound->SetAudioMixerGroup(std::make_shared<MixerGroup>(0.5f));
    }
    app.Advance(1100ms);
    EXPECT_EQ(Service().AudioSourcePool().Inactive(), 2);
    auto third = audio->Play("a");
    EXPECT_FALSE(third->Mute() || third->Spatialize() || third->IgnoreListenerPause());
    app.Advance(20ms);
    EXPECT_THAT(heard, ElementsAre(Heard{1, 1}));
    audio->SetGlobalAudioMixerGroup(std::make_shared<MixerGroup>(0.5f));
    app.Advance(20ms);
    EXPECT_THAT(heard, ElementsAre(Heard{1, 0.5f}));
}

TEST_F(AudioTest, CallersOwnSoundsPlayAgainUntilDeleted) {
    Start();
    auto sound = audio->GetAudioSource("effect");
    app.Advance(100ms);
    EXPECT_THAT(heard, IsEmpty());
    for (int i = 0; i < 2; ++i) {
        int ended = 0;
        sound->Play([&] { ++ended; }, 0.5f);
        app.Advance(400ms);
        EXPECT_EQ(heard.size(), 1u);
        app.Advance(200ms);
        EXPECT_EQ(ended, 1);
    }
    Ref<SceneObject> carrier = sound->CarrierObject();
    auto kept = sound;
    audio->DeleteCoreAudioSource(sound);
    EXPECT_FALSE(sound);
    app.Advance(20ms);
    EXPECT_FALSE(carrier);
    kept->Play();
    audio->SetVolume(0.5f);

    auto managed = audio->Play("effect");
    audio->DeleteCoreAudioSource(managed);
    app.Advance(20ms);
    EXPECT_EQ(heard.size(), 1u) << "the service's own sound plays to its end";
}

TEST_F(AudioTest, PausesAndSeeks) {
    Start();
    int ended = 0;
    auto sound = audio->Play("effect", [&] { ++ended; });
    app.Advance(500ms);
    sound->Pause();
    app.Advance(2s);
    EXPECT_TRUE(sound->IsPaused());
    EXPECT_EQ(ended, 0);
    sound->Play();
    app.Advance(100ms);
    EXPECT_NEAR(sound->Time(), 0.6f, 0.001f);
    sound->SetTime(5);
    EXPECT_TRUE(
        log.Has(LogLevel::Warning,
                "Playback position you are trying to set (5) is greater than the Audio Clip's length (1)."));
    EXPECT_NEAR(sound->Time(), 0.6f, 0.001f);
    app.NotifyPause(true);
    app.NotifyFocus(false);
    app.Time().Advance(5s);
    app.NotifyPause(false);
    app.NotifyFocus(true);
    EXPECT_EQ(ended, 0);
    app.Advance(500ms);
    EXPECT_EQ(ended, 1);

    audio->Play("effect", [&] { ++ended; });
    app.NotifyFocus(false);
    app.Advance(2s);
    EXPECT_EQ(ended, 1) << "the end is told when the player is back";
    app.NotifyFocus(true);
    app.Advance(20ms);
    EXPECT_EQ(ended, 2);
}

// Several sounds under one key

TEST_F(AudioTest, ChoosesAmongTheSoundsOfAKey) {
    auto node = [](int sequence) {
        return R"("soundGroupsData": [{ "groupKey": "all", "sequenceOfPlay": )" + std::to_string(sequence) +
               R"(, "soundsKeys": { "keys": ["c", "a", "b"] } }], "soundsData": [
                { "key": "a", "pathToAudioFile": "a" }, { "key": "b", "pathToAudioFile": "b" },
                { "key": "c", "pathToAudioFile": "c" }, { "key": "all", "pathToAudioFile": "a" }])";
    };
    auto play = [&] {
        std::vector<float> order;
        auto sound = audio->Play("all");
        for (int i = 0; i < 5; ++i) {
            app.Advance(20ms);
            if (!heard.empty()) order.push_back(heard[0].seconds);
            sound->Stop();
        }
        app.Advance(20ms);
        return order;
    };
    struct Case {
        int sequence;
        std::vector<std::vector<float>> expected;
    } cases[] = {{2, {{3}, {1}, {2}, {3}}}, {3, {{3, 1, 2}, {3, 1, 2}}}, {0, {{2}, {1}}}};
    for (auto& [sequence, expected] : cases) {
        ForgetProcess();
        Start(node(sequence));
        if (sequence == 0) Random::Current().Script({0.9, 0.5});
        for (auto& order : expected) EXPECT_EQ(play(), order) << sequence;
    }
    ForgetProcess();
    Start(node(1));
    std::set<std::vector<float>> shuffled;
    for (int i = 0; i < 30; ++i) {
        auto order = play();
        EXPECT_THAT(order, testing::UnorderedElementsAre(1, 2, 3));
        shuffled.insert(order);
    }
    EXPECT_EQ(shuffled.size(), 6u) << "every order comes";

    ForgetProcess();
    Start(node(2));
    EXPECT_THAT(play(), ElementsAre(3));
    app.NotifyPause(true);
    app.NotifyPause(false);
    ForgetProcess();
    Start(node(2));
    EXPECT_THAT(play(), ElementsAre(1)) << "goes on where the last run stopped";
}

TEST_F(AudioTest, SequencesPassOverMissingSounds) {
    Start(
        R"("soundGroupsData": [{ "groupKey": "all", "sequenceOfPlay": 3, "soundsKeys": { "keys": ["?", "a", "?", "b", "?"] } },
                                 { "groupKey": "broken", "soundsKeys": { "keys": ["a", "unknown"] } }],
             "soundsData": [{ "key": "?", "pathToAudioFile": "?" },
                            { "key": "a", "pathToAudioFile": "a", "soundPlaybackData": { "defaultVolume": 0.5 } },
                            { "key": "b", "pathToAudioFile": "b" }])");
    int ended = 0;
    audio->Play("all", [&] { ++ended; });
    app.Advance(500ms);
    EXPECT_THAT(heard, ElementsAre(Heard{1, 0.5f}));
    app.Advance(1s);
    EXPECT_THAT(heard, ElementsAre(Heard{2, 1}));
    EXPECT_EQ(ended, 0);
    app.Advance(2s);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(Service().AudioSourcePool().Active(), 0);
    audio->Play("?");
    EXPECT_EQ(Service().AudioSourcePool().Active(), 0);
    EXPECT_TRUE(log.Has(LogLevel::Warning,
                        "There is no sound with a key: '?' and a source: 'Resources' at a path: '?'."));
    EXPECT_ANY_THROW(audio->Play("broken"));
}

TEST_F(AudioTest, AThrowingCallbackKeepsNobodyFromHearing) {
    Start();
    int ended = 0;
    audio->Play("effect", [&]() -> void {
        ++ended;
        throw std::runtime_error("oops");
    });
    audio->Play("effect", [&] { ++ended; });
    app.Advance(1200ms);
    EXPECT_EQ(ended, 2);
}

TEST_F(AudioTest, EndsWithTheSdk) {
    Start();
    auto managed = audio->Play("music"), own = audio->GetAudioSource("effect");
    own->Play();
    app.Advance(20ms);
    EXPECT_EQ(heard.size(), 2u);
    Core::Deinitialize();
    EXPECT_FALSE(Core::IsInitialized());
    app.Advance(20ms);
    EXPECT_THAT(heard, IsEmpty());
    for (auto& sound : {managed, own}) {
        sound->Play();
        sound->SetVolume(0.3f);
        sound->FadeOut(1);
    }
    Core::Initialize();
    Core::Audio->Play("effect");
    app.Advance(20ms);
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(AudioTest, HearsEndsWhateverHappenedWhileTheSdkWasDown) {
    Start();
    app.NotifyPause(true);
    app.NotifyFocus(false);
    Core::Deinitialize();
    app.NotifyPause(false);
    app.NotifyFocus(true);
    Core::Initialize();
    bool hasEnded = false;
    Core::Audio->Play("effect", [&] { hasEnded = true; });
    app.Advance(1200ms);
    EXPECT_TRUE(hasEnded);
}

TEST_F(AudioTest, AMissingDefaultVolumeStopsTheStart) {
    Resources::Current().Provide("Core/config",
                                 R"({ "servicesFacade": { "initializeCoreAutomatically": false },
        "audio": { "defaultSoundsTypesVolumes": [{ "type": 0, "volume": 1 }] } })");
    Core::Initialize();
    EXPECT_FALSE(Core::IsInitialized());
}

TEST_F(AudioTest, PlaysFromConfiguredEvents) {
    Start(R"("predefinedSounds": { "buttonClick": { "key": "click" } },
             "soundsData": [{ "key": "click", "pathToAudioFile": "a" }, { "key": "b", "pathToAudioFile": "b" }])");
    auto parameter = World::Current().Create("Event")->Add<SoundParameter>();
    parameter->soundKey = "b";
    AudioCommands::Play(parameter);
    AudioCommands::PlayPredefinedButtonSound();
    app.Advance(20ms);
    EXPECT_THAT(heard, ElementsAre(Heard{2, 1}, Heard{1, 1}));
    ForgetProcess();
    Start();
    AudioCommands::PlayPredefinedButtonSound();
    EXPECT_TRUE(log.Has(LogLevel::Error,
                        "PredefinedSound you're trying to play is undefined in the Audio Config Node."));
}

}  // namespace
}  // namespace Veltrane::Audio
