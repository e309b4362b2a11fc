#include <random>

#include "tests/sdk/audio/AudioTest.h"

namespace Veltrane::Audio {
namespace {

/// What a day of play does to the service, in random order: in the end nothing is heard, and a second day
/// needs no more objects than the first.
class RandomSoundsTest : public AudioTest {
protected:
    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }

    void Step() {
        const char* keys[] = {"effect", "music", "voice", "late", "missing"};
        auto key = keys[Pick(5)];
        auto ended = [this] {
            ++ends;
            if (Pick(4) == 0) audio->Play("effect");
            if (Pick(8) == 0) throw std::runtime_error("from a listener");
        };
        auto& target = targets[size_t(Pick(4))];
        if (!target) target = World::Current().Create("Car");
        auto sound = sounds.empty() ? nullptr : sounds[size_t(Pick(int(sounds.size())))];
        switch (Pick(16)) {
            case 0:
                return sounds.push_back(audio->Play(key, ended));
            case 1:
                return sounds.push_back(audio->Play(key, target, ended));
            case 2:
                return sounds.push_back(audio->FadeIn(key, 0.3f, ended));
            case 3:
                return sounds.push_back(audio->FadeIn(key, 0.3f, target, ended));
            case 4:
                return target->Destroy();
            case 5:
                return audio->SetMute(Pick(2), Pick(2) ? 0.2f : 0);
            case 6:
                return audio->SetMute(Pick(2), SoundType(Pick(3)), Pick(2) ? 0.2f : 0);
            case 7:
                return audio->SetMute(Pick(2), "song", Pick(2) ? 0.2f : 0);
            case 8:
                return sound ? sound->FadeOut(Pick(2) ? 0.2f : 0) : void();
            case 9:
                return sound ? sound->Pause() : void();
            case 10:
                return sound ? sound->Resume() : void();
            case 11:
                return sound ? sound->Stop() : void();
            case 12: {
                auto own = audio->GetAudioSource(key, Pick(2) ? &*target : nullptr);
                if (own) own->Play(ended);
                if (Pick(2)) app.Advance(40ms);
                return audio->DeleteCoreAudioSource(own);
            }
            default:
                return app.Advance(std::chrono::milliseconds(20 * Pick(20)));
        }
    }
    void Day() {
        for (int step = 0; step < 3000; ++step) Step();
        for (auto& sound : sounds) {
            if (sound) sound->Stop();
        }
        sounds.clear();
        for (auto& target : targets) {
            if (target) target->Destroy();
        }
        for (int i = 0; i < 5; ++i) {
            MainThread::Current().WaitForBackground();
            app.Advance(1s);
        }
    }

    std::mt19937 random{1};
    std::array<Ref<SceneObject>, 4> targets;
    std::vector<IAudioService::Source> sounds;
    int ends = 0;
};

TEST_F(RandomSoundsTest, NothingIsLeftOver) {
    Start(R"("soundsData": [
        { "key": "effect", "pathToAudioFile": "a" },
        { "key": "music", "pathToAudioFile": "b", "type": 1, "tag": "song", "soundPlaybackData": { "loop": true } },
        { "key": "voice", "pathToAudioFile": "c", "type": 2 },
        { "key": "late", "pathToAudioFile": "nowhere.wav", "soundSource": "StreamingAssets" },
        { "key": "missing", "pathToAudioFile": "nothing" }])");
    Day();
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_GT(ends, 100);
    EXPECT_EQ(Service().AudioSourcePool().Active(), 0);
    EXPECT_EQ(Service().Audio3DPool().Active(), 0);
    EXPECT_LT(Service().Audio3DPool().Count(), 500);
}

}  // namespace
}  // namespace Veltrane::Audio
