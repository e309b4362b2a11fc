#include <cmath>

#include "game/base/GameState.h"
#include "game/world/sounds/Music.h"
#include "platform/sounds/SoundSource.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/audio/RegisterTypes.h"
#include "sdk/data/RegisterTypes.h"
#include "tests/game/GameTest.h"
#include "tests/support/Wave.h"

namespace Game {

/// Plays songs of different lengths, by which the test tells them apart.
class MusicTest : public GameTest {
protected:
    struct Ear : AudioOutput {
        explicit Ear(MusicTest& test) : test(test) {}
        void Update(std::span<Sound* const> playing, const Listener& listener) override {
            test.at = playing.empty() ? 0 : playing.front()->Time();
            test.volume = playing.empty() ? 0 : playing.front()->LoudnessFor(listener);
            test.most = std::max(test.most, playing.size());
            test.heard = playing.empty() ? 0 : std::lround(playing.front()->clip->Length());
        }
        MusicTest& test;
    };

    MusicTest() {
        Audio::Current().SetOutput(std::make_unique<Ear>(*this));
        for (auto [name, seconds] : {std::pair("town", 20u), {"radio", 30u}, {"chase", 40u}, {"once", 10u}}) {
            std::vector<int16_t> samples(seconds * 8000, 1000);
            Resources::Current().Provide(name, MakeWave(samples, 1, uint32_t(samples.size() * 2)));
        }
        Core::Reset();
        auto& types = TypeRegistry::Instance();
        Veltrane::Data::RegisterDataTypes(types);
        Veltrane::Audio::RegisterAudioTypes(types);
        Resources::Current().Provide("Core/config", R"({ "audio": { "soundsData": [
            { "key": "town", "pathToAudioFile": "town", "type": 1, "soundPlaybackData": { "loop": true } },
            { "key": "once", "pathToAudioFile": "once", "type": 1 },
            { "key": "radio", "pathToAudioFile": "radio", "type": 1, "soundPlaybackData": { "loop": true } },
            { "key": "chase", "pathToAudioFile": "chase", "type": 1, "soundPlaybackData": { "loop": true } }] } })");
        Core::Initialize();
    }

    Ref<SceneObject> Want(const char* key, int rank = 0, float rest = 0) {
        auto object = World::Current().CreateInactive(key);
        auto music = object->Add<Music>();
        music->key = key;
        music->rank = rank;
        music->rest = rest;
        object->SetActive(true);
        return object;
    }

    long heard = 0;
    float at = 0, volume = 0;
    /// The largest number of songs that played at once.
    size_t most = 0;
};

TEST_F(MusicTest, TheMostUrgentPlaysAloneAndTheOthersComeBack) {
    auto town = Want("town");
    app.Advance(5s);
    EXPECT_EQ(heard, 20);
    auto chase = Want("chase", 2);
    app.Advance(100ms);
    EXPECT_EQ(heard, 20) << "it fades";
    app.Advance(5s);
    EXPECT_EQ(heard, 40);
    auto radio = Want("radio", 1);
    app.Advance(5s);
    EXPECT_EQ(heard, 40);
    chase->SetActive(false);
    app.Advance(5s);
    EXPECT_EQ(heard, 30);
    radio->Destroy();
    app.Advance(5s);
    EXPECT_EQ(heard, 20);
    town->Destroy();
    app.Advance(5s);
    EXPECT_EQ(heard, 0);
    EXPECT_EQ(most, 1u);
}

TEST_F(MusicTest, AnInterruptedSongGoesOnWhereItWas) {
    Want("town");
    app.Advance(10s);
    auto before = at;
    auto radio = Want("radio", 1);
    app.Advance(8s);
    ASSERT_EQ(heard, 30);
    radio->Destroy();
    app.Advance(3s);
    ASSERT_EQ(heard, 20);
    EXPECT_GT(at, before);
    EXPECT_LT(at, before + 3);
}

TEST_F(MusicTest, ASongRestsAfterEachPass) {
    Want("once", 0, 30);
    app.Advance(12s);
    EXPECT_EQ(heard, 0) << "it is over after ten seconds";
    app.Advance(25s);
    EXPECT_EQ(heard, 0);
    app.Advance(6s);
    EXPECT_EQ(heard, 10);
}

TEST_F(MusicTest, TheRadioIsSilentWhileThePlayerIsInAMenu) {
    Want("radio", 1);
    app.Advance(5s);
    GameState::IsPlayerAway = true;
    app.Advance(3s);
    EXPECT_EQ(heard, 0);
    GameState::IsPlayerAway = false;
    app.Advance(3s);
    EXPECT_EQ(heard, 30);
}

TEST_F(MusicTest, BeginsAnewAfterARestartOfTheSdk) {
    Want("town");
    app.Advance(5s);
    Core::Deinitialize();
    Core::Initialize();
    app.Advance(5s);
    EXPECT_EQ(heard, 20);
}

TEST_F(MusicTest, ALostChaseIsHeardNoMore) {
    Want("town");
    auto chase = Want("chase", 2);
    app.Advance(5s);
    ASSERT_EQ(heard, 40);
    Music::CalmDown();
    app.Advance(5s);
    EXPECT_EQ(heard, 20);
    chase->SetActive(false);
    chase->SetActive(true);
    app.Advance(5s);
    EXPECT_EQ(heard, 40);
}

TEST_F(MusicTest, GoesOnInASceneThatBeginsAnew) {
    Resources::Current().Provide("scenes/Town", R"({ "objects": [
        { "name": "Music", "components": [{ "Game.Music": { "key": "town" } }] }] })");
    World::Current().Load("Town");
    app.Advance(5s);
    ASSERT_EQ(heard, 20);
    auto before = at;
    World::Current().Load("Town");
    app.Advance(1s);
    EXPECT_NEAR(at, before + 1, 0.05f);
    EXPECT_FLOAT_EQ(volume, 1);
}

}  // namespace Game
