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

/// A sound in memory, in mono or stereo.
class Clip {
public:
    Clip(std::vector<int16_t> samples, int channels, int rate)
        : samples(std::move(samples)), channels(channels), rate(rate) {}
    /// An Ogg, WAV or FLAC file; none when it is damaged.
    static std::shared_ptr<Clip> Decode(std::span<const std::byte> file);

    float Length() const { return float(samples.size() / size_t(channels)) / float(rate); }  ///< seconds
    std::span<const int16_t> Samples() const { return samples; }  ///< of all channels in turn
    int Channels() const { return channels; }
    int Rate() const { return rate; }

private:
    std::vector<int16_t> samples;
    int channels, rate;
};

class Audio;
class Sound;

/// Makes sounds heard. Without one they run silently.
class AudioOutput {
public:
    virtual ~AudioOutput() = default;
    /// All that should be heard now, each from its own time on; what is no longer among them falls silent.
    virtual void Update(std::span<Sound* const> playing, float listenerVolume, const Vector3& listener) = 0;
};

/// One playing or waiting sound. Its position runs with real time, with or without a sound card.
class Sound {
public:
    Sound() = default;
    ~Sound() { Pause(); }
    Sound(const Sound&) = delete;
    Sound& operator=(const Sound&) = delete;

    std::shared_ptr<Clip> clip;
    float volume = 1;  ///< 0 to 1
    float pitch = 1;   ///< 2 plays twice as fast, -1 backwards
    bool loops = false;
    bool isMuted = false;
    float spatial = 0;  ///< 0: everywhere the same, 1: at its place
    float nearDistance = 1, farDistance = 500;
    Vector3 position;

    void Play();  ///< from its time on, which is the start again once it has ended; nothing without a clip
    void Pause();
    void Stop();  ///< and back to the start
    bool IsPlaying() const { return audio != nullptr; }
    float Time() const { return float(time); }  ///< seconds into the clip
    void SetTime(float seconds) { time = seconds > 0 ? seconds : 0; }

private:
    friend class Audio;
    bool Advance(double seconds);  ///< false when it has ended

    Audio* audio = nullptr;  ///< where it plays
    double time = 0;
    Ticks countedUntil{0};
};

/// All sounds and the listener.
class Audio : public Reachable<Audio> {
public:
    explicit Audio(const Clock& clock) : clock(clock) {}
    ~Audio();
    void SetOutput(std::unique_ptr<AudioOutput> value) { output = std::move(value); }

    float listenerVolume = 1;
    Vector3 listener;

    void Update();  ///< once per frame
    /// While the application is: all sounds fall silent and stand still, though no frame may come meanwhile.
    void SetPaused(bool value);

private:
    friend class Sound;
    const Clock& clock;
    std::unique_ptr<AudioOutput> output;
    std::vector<Sound*> playing;
    bool isPaused = false;
};

}  // namespace platform
