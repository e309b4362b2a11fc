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
    /// Reads Ogg, MP3, AIFF, WAV, FLAC and the tracker formats XM, MOD, IT and S3M. Returns null if the file
    /// is damaged or has another format.
    static std::shared_ptr<Clip> Decode(std::span<const std::byte> file);

    float Length() const { return float(samples.size() / size_t(channels)) / float(rate); }  ///< seconds
    std::span<const int16_t> Samples() const { return samples; }  ///< interleaved: left, right, left, …
    int Channels() const { return channels; }
    int Rate() const { return rate; }

private:
    std::vector<int16_t> samples;
    int channels, rate;
};

class Audio;
class Sound;

/// Where the player's ears are.
struct Listener {
    float volume = 1;  ///< multiplies the volume of all sounds
    Vector3 position;
    Quaternion rotation;
    Vector3 speed;  ///< metres per second
};

/// The playback device. Without an output, sounds run silently: their times still advance.
class AudioOutput {
public:
    virtual ~AudioOutput() = default;
    /// Called once per frame with all sounds that should be heard now. A sound that is new here starts at its
    /// Time(); a sound that is no longer in `playing` has to fall silent.
    virtual void Update(std::span<Sound* const> playing, const Listener& listener) = 0;
};

/// A volume that several sounds share, for example that of all music.
struct MixerGroup {
    float volume = 1;
};

enum class Falloff : uint8_t {
    Halving,   ///< half as loud at twice the distance; beyond farDistance, it gets no quieter
    Straight,  ///< the volume falls linearly, to silence at farDistance
};

/// Plays a clip. Its time advances with real time, even if there is no playback device.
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
    bool ignoresPause = false;  ///< if set, it plays on while Audio::isListenerPaused
    int priority = 128;         ///< if too many sounds play, those with the highest numbers fall silent
    float pan = 0;              ///< -1 left, 1 right
    std::shared_ptr<MixerGroup> group;

    float spatial = 0;                          ///< 0: equally loud everywhere, 1: heard from `position`
    float nearDistance = 1, farDistance = 500;  ///< metres; the volume falls between them, see Falloff
    Falloff falloff = Falloff::Halving;
    float spread = 0;   ///< how wide the source looks to the listener, in degrees; 0: a point
    float doppler = 1;  ///< strength of the Doppler effect; 1 is natural
    /// If `spatial` isn't 0, mono clips are heard from `position`. Stereo clips only are if this is set, too;
    /// otherwise they play unchanged on the left and right.
    bool placesStereo = false;
    Vector3 position, speed;

    /// Continues at Time(), or starts anew if the clip has ended. Does nothing without a clip.
    void Play();
    void Pause();
    void Stop();  ///< ends the sound and sets its time to 0
    bool IsPlaying() const { return audio != nullptr; }
    /// A number that no other sound has. Each Play() and SetTime() changes it, so that an AudioOutput notices
    /// that it has to start the sound anew.
    uint64_t Beginning() const { return beginning; }
    float Time() const { return float(time); }  ///< seconds into the clip
    void SetTime(float seconds);

    // How the listener hears the sound
    float LoudnessFor(const Listener& listener) const;     ///< doesn't include Listener::volume
    Vector3 DirectionFor(const Listener& listener) const;  ///< x right, y up, z ahead; length 1
    float HeardPitch() const { return pitch * shift; }     ///< includes the Doppler effect

protected:
    /// Called once per frame while it plays, with the frame's length in seconds. Derived classes update
    /// `position` and `speed` here.
    virtual void Follow(float /*seconds*/) {}

private:
    friend class Audio;
    bool Advance(double seconds);  ///< returns false at the end of the clip
    Vector3 PlaceFor(const Listener& listener) const;
    float ShiftFor(const Listener& listener) const;

    Audio* audio = nullptr;  ///< null unless it plays
    double time = 0;
    float shift = 1;  ///< factor by which the Doppler effect changes the pitch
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
    bool isListenerPaused = false;  ///< if set, only sounds with `ignoresPause` go on
    Holds silence;                  ///< all sounds are mute while any SilenceHold is taken

    void Update();  ///< call once per frame: advances all sounds and tells the output what to play
    /// Call it when the application is paused and resumed. It silences all sounds at once, because no frames,
    /// and so no Update(), may follow while the application is paused.
    void SetPaused(bool value);

private:
    friend class Sound;
    const Clock& clock;
    std::unique_ptr<AudioOutput> output;
    std::vector<Sound*> playing;
    std::vector<Sound*> heard;  ///< the playing sounds that aren't paused; rebuilt by each Update()
    uint64_t beginnings = 0;
    bool isPaused = false;
};

/// Silences everything from Take() until it is released, for example while an advertisement is shown.
class SilenceHold : public Hold {
public:
    void Take() { Hold::Take(Audio::Current().silence); }
};

}  // namespace platform
