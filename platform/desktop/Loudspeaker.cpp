#include "platform/desktop/Loudspeaker.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <utility>

#include "platform/desktop/DeviceCopies.h"

namespace platform {
namespace {

/// The device and the connection to it.
struct SoundDevice {
    SoundDevice()
        : device(alcOpenDevice(nullptr)), context(device ? alcCreateContext(device, nullptr) : nullptr) {
        alcMakeContextCurrent(context);
    }
    ~SoundDevice() {
        alcMakeContextCurrent(nullptr);
        if (context) alcDestroyContext(context);
        if (device) alcCloseDevice(device);
    }
    SoundDevice(const SoundDevice&) = delete;
    SoundDevice& operator=(const SoundDevice&) = delete;

    ALCdevice* device;
    ALCcontext* context;
};

/// The device's copy of a clip.
struct Samples {
    Samples() = default;
    Samples(Samples&& other) noexcept : name(std::exchange(other.name, 0)) {}
    Samples& operator=(Samples&& other) noexcept {
        std::swap(name, other.name);
        return *this;
    }
    ~Samples() {
        if (name) alDeleteBuffers(1, &name);
    }
    ALuint name = 0;
};

/// What plays one sound.
struct Voice {
    Voice() { alGenSources(1, &name); }
    ~Voice() {
        if (name) alDeleteSources(1, &name);
    }
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;

    ALuint name = 0;  ///< none when the device has no more
    std::shared_ptr<Clip> clip;
    bool isWanted = false;
};

/// Halves with every doubling of the distance, up to where it no longer changes.
float LoudnessOf(const Sound& sound, const Vector3& listener) {
    if (sound.isMuted) return 0;
    auto farthest = std::max(sound.farDistance, sound.nearDistance);
    auto distance = std::clamp((sound.position - listener).Length(), sound.nearDistance, farthest);
    auto atItsPlace = distance > 0 ? sound.nearDistance / distance : 1;
    return sound.volume * (1 + (atItsPlace - 1) * sound.spatial);
}

class Loudspeaker final : public AudioOutput {
public:
    bool IsOpen() const { return device.context != nullptr; }
    void Update(std::span<Sound* const> playing, float listenerVolume, const Vector3& listener) override;

private:
    void Follow(Voice& voice, const Sound& sound);
    ALuint SamplesOf(const std::shared_ptr<Clip>& clip);

    SoundDevice device;
    DeviceCopies<Clip, Samples> samples;
    std::unordered_map<const Sound*, Voice> voices;
};

void Loudspeaker::Update(std::span<Sound* const> playing, float listenerVolume, const Vector3& listener) {
    alListenerf(AL_GAIN, listenerVolume);
    for (auto& [sound, voice] : voices) voice.isWanted = false;
    for (auto sound : playing) {
        auto& voice = voices[sound];
        voice.isWanted = true;
        if (!voice.name || !sound->clip) continue;
        alSourcef(voice.name, AL_GAIN, LoudnessOf(*sound, listener));
        alSourcef(voice.name, AL_PITCH, std::max(sound->pitch, 0.01f));  // it cannot play backwards
        alSourcei(voice.name, AL_LOOPING, sound->loops);
        Follow(voice, *sound);
    }
    std::erase_if(voices, [](auto& entry) { return !entry.second.isWanted; });
    samples.LetGo();
}

/// The sound's own time leads: the device begins there, and again when it has come too far from it.
void Loudspeaker::Follow(Voice& voice, const Sound& sound) {
    constexpr float Tolerance = 0.1f;  // seconds
    if (voice.clip == sound.clip) {
        ALint state = AL_INITIAL;
        ALfloat heard = 0;
        alGetSourcei(voice.name, AL_SOURCE_STATE, &state);
        alGetSourcef(voice.name, AL_SEC_OFFSET, &heard);
        auto length = sound.clip->Length();
        if (state == AL_STOPPED) heard = length;
        auto apart = std::abs(sound.Time() - heard);
        if (sound.loops) apart = std::min(apart, length - apart);
        if (apart < Tolerance) return;
    }
    voice.clip = sound.clip;
    alSourceStop(voice.name);
    alSourcei(voice.name, AL_BUFFER, static_cast<ALint>(SamplesOf(sound.clip)));
    alSourcef(voice.name, AL_SEC_OFFSET, sound.Time());
    alSourcePlay(voice.name);
}

ALuint Loudspeaker::SamplesOf(const std::shared_ptr<Clip>& clip) {
    auto& copy = samples.Of(clip);
    if (copy.name) return copy.name;
    alGenBuffers(1, &copy.name);
    alBufferData(copy.name, clip->Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
                 clip->Samples().data(), static_cast<ALsizei>(clip->Samples().size_bytes()), clip->Rate());
    return copy.name;
}

}  // namespace

std::unique_ptr<AudioOutput> OpenLoudspeaker() {
    auto loudspeaker = std::make_unique<Loudspeaker>();
    if (!loudspeaker->IsOpen()) return nullptr;
    return loudspeaker;
}

}  // namespace platform
