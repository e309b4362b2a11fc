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
    /// Ogg, MP3, AIFF, WAV, FLAC, or a tracker's XM, MOD, IT or S3M; none when it is damaged.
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

struct Listener {
    float volume = 1;  ///< of everything
    Vector3 position;
    Quaternion rotation;
    Vector3 speed;  ///< metres per second
};

/// Makes sounds heard. Without one they run silently.
class AudioOutput {
public:
    virtual ~AudioOutput() = default;
    /// All that should be heard now, each from its own time on; what is no longer among them falls silent.
    virtual void Update(std::span<Sound* const> playing, const Listener& listener) = 0;
};

/// Sounds that are made louder or softer together.
struct MixerGroup {
    float volume = 1;
};

enum class Falloff : uint8_t {
    Halving,   ///< half as loud at twice the distance, and no softer than at the far one
    Straight,  ///< evenly down to silence at the far distance
};

/// One playing or waiting sound. Its position runs with real time, with or without a sound card.
class Sound {
public:
    Sound() = default;
    virtual ~Sound() { Pause(); }
    Sound(const Sound&) = delete;
    Sound& operator=(const Sound&) = delete;

    std::shared_ptr<Clip> clip;
    float volume = 1;  ///< 0 to 1
    float pitch = 1;   ///< 2 plays twice as fast, -1 backwards
    bool loops = false;
    bool isMuted = false;
    bool ignoresPause = false;  ///< that of the listener
    int priority = 128;         ///< when there are too many, those with the highest number fall silent
    float pan = 0;              ///< -1 left, 1 right
    std::shared_ptr<MixerGroup> group;

    float spatial = 0;                          ///< 0: everywhere the same, 1: at its place
    float nearDistance = 1, farDistance = 500;  ///< metres; up to the near one it is as loud as can be
    Falloff falloff = Falloff::Halving;
    float spread = 0;           ///< degrees that it fills around the listener
    float doppler = 1;          ///< how much speed changes its pitch
    bool placesStereo = false;  ///< also a clip in stereo comes from one place
    Vector3 position, speed;

    void Play();  ///< from its time on, which is the start again once it has ended; nothing without a clip
    void Pause();
    void Stop();  ///< and back to the start
    bool IsPlaying() const { return audio != nullptr; }
    uint64_t Beginning() const { return beginning; }  ///< new whenever it begins anywhere, and no other's
    float Time() const { return float(time); }        ///< seconds into the clip
    void SetTime(float seconds);

    // As the listener hears it
    float LoudnessFor(const Listener& listener) const;     ///< without the listener's own volume
    Vector3 DirectionFor(const Listener& listener) const;  ///< to the right, up, ahead; of length 1
    float HeardPitch() const { return pitch * shift; }     ///< while it plays

protected:
    /// While it plays, once per frame of so many seconds: the time to set its place and speed.
    virtual void Follow(float /*seconds*/) {}

private:
    friend class Audio;
    bool Advance(double seconds);  ///< false when it has ended
    Vector3 PlaceFor(const Listener& listener) const;
    float ShiftFor(const Listener& listener) const;

    Audio* audio = nullptr;  ///< where it plays
    double time = 0;
    float shift = 1;  ///< of its pitch, by speed
    Ticks countedUntil{0};
    uint64_t beginning = 0;
};

/// All sounds and the listener.
class Audio : public Reachable<Audio> {
public:
    explicit Audio(const Clock& clock) : clock(clock) {}
    ~Audio();
    void SetOutput(std::unique_ptr<AudioOutput> value) { output = std::move(value); }

    Listener listener;
    bool isListenerPaused = false;  ///< what doesn't ignore it stands still
    Holds silence;                  ///< while there is one, nothing is heard, whatever the listener's volume

    void Update();  ///< once per frame
    /// While the application is: all sounds fall silent and stand still, though no frame may come meanwhile.
    void SetPaused(bool value);

private:
    friend class Sound;
    const Clock& clock;
    std::unique_ptr<AudioOutput> output;
    std::vector<Sound*> playing;
    std::vector<Sound*> heard;  ///< those of them that don't stand still
    uint64_t beginnings = 0;
    bool isPaused = false;
};

/// Nothing is heard for as long as anybody holds this: an advertisement, a player who wants no sound.
class SilenceHold : public Hold {
public:
    void Take() { Hold::Take(Audio::Current().silence); }
};

}  // namespace platform
