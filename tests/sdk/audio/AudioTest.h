#pragma once

#include <gmock/gmock.h>

#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "platform/sounds/SoundSource.h"
#include "sdk/audio/AudioProperties.h"
#include "sdk/audio/AudioService.h"
#include "sdk/audio/RegisterTypes.h"
#include "sdk/core/Core.h"
#include "sdk/data/RegisterTypes.h"
#include "sdk/events/RegisterTypes.h"
#include "sdk/host/RegisterTypes.h"
#include "tests/support/TestApp.h"
#include "tests/support/Wave.h"

namespace Veltrane::Audio {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

/// The SDK with sounds whose clips "a", "b" and "c" last 1, 2 and 3 seconds. What a loudspeaker is told to
/// play is noted.
class AudioTest : public testing::Test {
protected:
    struct Heard {
        float seconds;  ///< length of the clip
        float volume;
        friend bool operator==(const Heard& a, const Heard& b) {
            return a.seconds == b.seconds && std::abs(a.volume - b.volume) < 0.001f;
        }
        friend std::ostream& operator<<(std::ostream& out, const Heard& heard) {
            return out << heard.seconds << " s at " << heard.volume;
        }
    };
    struct Ear : AudioOutput {
        explicit Ear(std::vector<Heard>& heard) : heard(heard) {}
        void Update(std::span<Sound* const> playing, const Listener& listener) override {
            heard.clear();
            for (auto sound : playing) {
                heard.push_back({std::round(sound->clip->Length()), sound->LoudnessFor(listener)});
            }
        }
        std::vector<Heard>& heard;
    };

    AudioTest() {
        ForgetProcess();
        platform::Audio::Current().SetOutput(std::make_unique<Ear>(heard));
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        Events::RegisterEventTypes(types);
        Data::RegisterDataTypes(types);
        RegisterAudioTypes(types);
        for (auto [name, seconds] : {std::pair("a", 1u), {"b", 2u}, {"c", 3u}}) {
            std::vector<int16_t> samples(seconds * 8000, 1000);
            Resources::Current().Provide(name, MakeWave(samples, 1, uint32_t(samples.size() * 2)));
        }
    }
    ~AudioTest() override { Core::Reset(); }

    static void ForgetProcess() {
        Core::Reset();
        AudioProperties::Reset();
    }

    void Start(const std::string& node) {
        Resources::Current().Provide("Core/config",
                                     R"({ "servicesFacade": { "initializeCoreAutomatically": false },
                                                         "audio": {)" +
                                         node + "} }");
        Core::Initialize();
        ASSERT_TRUE(Core::IsInitialized()) << testing::PrintToString(log.Texts(LogLevel::Error));
        audio = Core::Audio;
    }
    /// Starts the SDK with one sound for each key.
    void Start() {
        Start(R"("soundsData": [
            { "key": "effect", "pathToAudioFile": "a" },
            { "key": "music", "pathToAudioFile": "b", "type": 1, "tag": "song", "soundPlaybackData": { "loop": true } },
            { "key": "voice", "pathToAudioFile": "c", "type": 2, "soundPlaybackData": { "defaultVolume": 0.5 } }])");
    }

    auto& Service() { return static_cast<AudioService&>(*audio); }

    TestApp app;
    LogCapture log;
    IAudioService* audio = nullptr;
    std::vector<Heard> heard;
};

}  // namespace Veltrane::Audio
