#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/Math.h"
#include "platform/core/Reachable.h"

namespace platform {

/// A sound in memory.
class Clip {
public:
    Clip(std::vector<int16_t> samples, int channels, int rate)
        : samples(std::move(samples)), channels(channels), rate(rate) {}
    static std::shared_ptr<Clip> Decode(std::span<const std::byte> file);  ///< Ogg, WAV, FLAC; none when damaged

    float Length() const { return rate > 0 ? float(samples.size() / size_t(channels)) / float(rate) : 0; }
    std::span<const int16_t> Samples() const { return samples; }  ///< of all channels in turn
    int Channels() const { return channels; }
    int Rate() const { return rate; }

private:
    std::vector<int16_t> samples;
    int channels, rate;
};

class Sound;

/// Makes sounds heard. Without one they run silently.
class AudioOutput {
public:
    virtual ~AudioOutput() = default;
    virtual void Update(std::span<Sound* const> playing, float listenerVolume, const Vector3& listener) = 0;
};

/// One playing or waiting sound. Its position runs with real time, with or without a sound card.
class Sound {
public:
    Sound();
    ~Sound();
    Sound(const Sound&) = delete;
    Sound& operator=(const Sound&) = delete;

    std::shared_ptr<Clip> clip;
    float volume = 1;  ///< 0 to 1
    float pitch = 1;   ///< 2 plays twice as fast
    bool loops = false;
    bool isMuted = false;
    float spatial = 0;  ///< 0: everywhere the same, 1: at its place
    float nearDistance = 1, farDistance = 500;
    Vector3 position;

    void Play();  ///< from its position on; from the start when it had ended
    void Pause();
    void Stop();  ///< and back to the start
    bool IsPlaying() const { return isPlaying; }
    float Time() const { return time; }  ///< seconds into the clip
    void SetTime(float seconds);

private:
    friend class Audio;
    bool isPlaying = false;
    float time = 0;
};

/// All sounds and the listener.
class Audio : public Reachable<Audio> {
public:
    explicit Audio(const Clock& clock) : clock(clock) {}
    void SetOutput(std::unique_ptr<AudioOutput> value) { output = std::move(value); }

    float listenerVolume = 1;
    Vector3 listener;
    bool isPaused = false;  ///< while the application is

    void Update();  ///< once per frame

private:
    friend class Sound;
    const Clock& clock;
    std::unique_ptr<AudioOutput> output;
    std::vector<Sound*> playing;
};

}  // namespace platform
