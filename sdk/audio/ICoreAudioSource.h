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

/// A sound or several after each other, played under one key. What Play() gave has nothing left to set once
/// it has ended. What GetAudioSource() gave is the caller's and can be played again, until it is deleted.
class ICoreAudioSource {
public:
    virtual ~ICoreAudioSource() = default;

    virtual const std::string& Key() const = 0;  ///< of the sound that is its turn
    virtual const std::string& Tag() const = 0;
    virtual void SetTag(std::string value) = 0;

    Signal<> SoundPlaybackStopped;  ///< the last one has ended
    Signal<> ClipLoaded;            ///< it took some time to arrive

    virtual bool IsPlaying() const = 0;
    virtual bool IsPaused() const = 0;  ///< by Pause()
    virtual float Volume() const = 0;   ///< its own, 0 to 1; others lower what is heard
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
    virtual float SpatialBlend() const = 0;  ///< 0: everywhere the same, 1: at its place
    virtual void SetSpatialBlend(float value) = 0;
    virtual bool Spatialize() const = 0;  ///< also a clip in stereo comes from one place
    virtual void SetSpatialize(bool value) = 0;
    virtual bool IgnoreListenerPause() const = 0;
    virtual void SetIgnoreListenerPause(bool value) = 0;

    virtual SceneObject* CarrierObject() const = 0;  ///< where it plays, when it has an object of its own
    virtual std::shared_ptr<platform::Clip> Clip() const = 0;

    /// As soon as its clip is there. A paused one goes on instead; a playing one ignores it.
    virtual void Play(Action<> callback = {}, float startTime = 0) = 0;
    void Play(float startTime) { Play({}, startTime); }
    virtual void FadeIn(float fadeTime, Action<> playbackEnded = {}) = 0;
    virtual void FadeOut(float fadeTime) = 0;  ///< and stop
    virtual void Pause() = 0;
    virtual void Resume() = 0;
    virtual void Stop() = 0;  ///< the sound; the next one of a sequence follows

    virtual void SetAudioMixerGroup(std::shared_ptr<MixerGroup> mixerGroup) = 0;
    virtual void ResetAudioMixerGroup() = 0;  ///< to that of all sounds

    /// Loudness by pitch around the present moment; as many values as a power of two, from 64 to 8192.
    virtual void GetSpectrumData(std::span<float> samples, int channel, SpectrumWindow window) const = 0;
};

}  // namespace Veltrane::Audio
