#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "platform/audio/Spectrum.h"
#include "platform/core/Action.h"
#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace platform {
class Clip;
class SceneObject;
struct MixerGroup;
}  // namespace platform

namespace Veltrane::Audio {

/// Controls a sound, or several sounds that play one after the other. After the last sound has ended, an
/// object from IAudioService::Play() or FadeIn() has no effect any more. An object from GetAudioSource() can
/// be played again until it is deleted.
class ICoreAudioSource {
public:
    virtual ~ICoreAudioSource() = default;

    virtual const std::string& Key() const = 0;  ///< key of the current sound
    virtual const std::string& Tag() const = 0;
    virtual void SetTag(std::string value) = 0;

    Signal<> SoundPlaybackStopped;  ///< raised when the last sound has ended
    /// Raised after a clip was loaded in the background. Clips that are ready at once don't raise it.
    Signal<> ClipLoaded;

    virtual bool IsPlaying() const = 0;
    virtual bool IsPaused() const = 0;  ///< true after Pause(), until the sound is resumed or stopped
    /// The sound's own volume, 0 to 1; see IAudioService for the other volumes.
    virtual float Volume() const = 0;
    virtual void SetVolume(float value) = 0;
    virtual float Time() const = 0;  ///< seconds into the clip
    virtual void SetTime(float value) = 0;
    virtual int32_t TimeSamples() const = 0;
    virtual void SetTimeSamples(int32_t value) = 0;
    virtual float Pitch() const = 0;
    virtual void SetPitch(float value) = 0;
    virtual bool Loop() const = 0;
    virtual void SetLoop(bool value) = 0;
    virtual bool Mute() const = 0;
    virtual void SetMute(bool value) = 0;
    virtual float SpatialBlend() const = 0;  ///< 0: equally loud everywhere, 1: heard from its position
    virtual void SetSpatialBlend(float value) = 0;
    /// If set, stereo clips are heard from the position of CarrierObject(), as mono clips always are.
    /// SpatialBlend() says how much the position matters.
    virtual bool Spatialize() const = 0;
    virtual void SetSpatialize(bool value) = 0;
    virtual bool IgnoreListenerPause() const = 0;  ///< if set, plays on while Audio::isListenerPaused
    virtual void SetIgnoreListenerPause(bool value) = 0;

    /// The scene object from whose position the sound is heard. Null after IAudioService::Play() or FadeIn()
    /// without a target object.
    virtual SceneObject* CarrierObject() const = 0;
    virtual std::shared_ptr<platform::Clip> Clip() const = 0;  ///< null until the clip is loaded

    /// Starts as soon as the clip is loaded. If the sound is paused, resumes it; if it plays, does nothing.
    /// The callback is called after the last sound. `startTime` is in seconds.
    virtual void Play(Action<> callback = {}, float startTime = 0) = 0;
    void Play(float startTime) { Play({}, startTime); }
    virtual void FadeIn(float fadeTime, Action<> playbackEnded = {}) = 0;
    virtual void FadeOut(float fadeTime) = 0;  ///< seconds; calls Stop() when the fade has ended
    virtual void Pause() = 0;
    virtual void Resume() = 0;
    virtual void Stop() = 0;  ///< ends the current sound; if there are more, the next one begins

    virtual void SetAudioMixerGroup(std::shared_ptr<MixerGroup> mixerGroup) = 0;
    virtual void ResetAudioMixerGroup() = 0;  ///< uses the group of IAudioService::SetGlobalAudioMixerGroup()

    /// Fills `samples` with the loudness of each frequency at the current time, see platform::ReadSpectrum().
    /// The number of samples must be a power of two from 64 to 8192.
    virtual void GetSpectrumData(std::span<float> samples, int channel, SpectrumWindow window) const = 0;
};

}  // namespace Veltrane::Audio
