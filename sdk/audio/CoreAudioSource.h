#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Routine.h"
#include "platform/sounds/SoundSource.h"
#include "sdk/audio/AudioConfigNode.h"
#include "sdk/audio/ICoreAudioSource.h"
#include "sdk/json/SmartProperty.h"

namespace Veltrane::Audio {

class AudioService;

/// Plays the sounds of one key. An object that AudioService::Play() or FadeIn() created is "managed": it
/// borrows a SoundSource from a pool and returns it after the last sound. An object from GetAudioSource()
/// keeps its SoundSource until Destroy().
class CoreAudioSource : public ICoreAudioSource, public std::enable_shared_from_this<CoreAudioSource> {
public:
    using SoundData = Configuration::SoundData;
    using Sounds = std::vector<std::shared_ptr<SoundData>>;

    struct Setup {
        std::string soundKey;  ///< key of a sound or of a group
        bool isManagedByAudioService = false;
        Ref<SceneObject> targetObject = {};
        /// If set, the sound uses audioMixerGroup in place of the global mixer group, even if it is null.
        bool overwriteAudioMixerGroup = false;
        std::shared_ptr<MixerGroup> audioMixerGroup = {};
    };
    /// Creates the object and adds it to the service's list of sounds. If `service` is null, it stays silent.
    static std::shared_ptr<CoreAudioSource> Create(AudioService* service, const Sounds& sounds, Setup setup);

    const std::string& Key() const override { return soundData->key; }
    const std::string& Tag() const override { return tag; }
    void SetTag(std::string value) override;
    SoundType Type() const { return soundData->type; }

    bool IsPlaying() const override { return audioSource && audioSource->IsPlaying(); }
    bool IsPaused() const override { return isPaused; }
    float Volume() const override { return volume; }
    void SetVolume(float value) override;
    float Time() const override { return audioSource ? audioSource->Time() : 0; }
    void SetTime(float value) override;
    int32_t TimeSamples() const override;
    void SetTimeSamples(int32_t value) override;
    float Pitch() const override { return audioSource ? audioSource->pitch : 0; }
    void SetPitch(float value) override;
    bool Loop() const override { return audioSource && audioSource->loops; }
    void SetLoop(bool value) override;
    bool Mute() const override { return audioSource && audioSource->isMuted; }
    void SetMute(bool value) override;
    float SpatialBlend() const override { return audioSource ? audioSource->spatial : 0; }
    void SetSpatialBlend(float value) override;
    bool Spatialize() const override { return audioSource && audioSource->placesStereo; }
    void SetSpatialize(bool value) override;
    bool IgnoreListenerPause() const override { return audioSource && audioSource->ignoresPause; }
    void SetIgnoreListenerPause(bool value) override;

    SceneObject* CarrierObject() const override { return carrierObject; }
    std::shared_ptr<platform::Clip> Clip() const override {
        return audioSource ? audioSource->clip : nullptr;
    }

    using ICoreAudioSource::Play;
    void Play(Action<> callback = {}, float startTime = 0) override;
    void FadeIn(float fadeTime, Action<> playbackEnded = {}) override;
    void FadeOut(float fadeTime) override;
    void Pause() override;
    void Resume() override;
    void Stop() override;

    void SetAudioMixerGroup(std::shared_ptr<MixerGroup> mixerGroup) override;
    void ResetAudioMixerGroup() override;
    void GetSpectrumData(std::span<float> samples, int channel, SpectrumWindow window) const override;

    // Called by the service
    void ReadTag();  ///< gets the tag's properties; call it again after the save data was cleared
    void UpdateVolume();
    void UpdateMixerGroup();
    void SetVolumeByTagFade(float value);
    /// Whether the volume was last changed by a fade of the sound's tag. If the tag is then unmuted
    /// without a fade, the volume is reset to 1.
    bool IsVolumeOfTagFade() const { return isVolumeOfTagFade; }
    void Destroy();  ///< destroys the SoundSource; does nothing if this object is managed
    /// Called when the service ends. Returns the SoundSource to its pool, or destroys it if this object isn't
    /// managed.
    void LetGo();

private:
    explicit CoreAudioSource(Setup setup) : setup(std::move(setup)) {}

    static Routine LoadFromStreamingAssets(std::shared_ptr<CoreAudioSource> sound, bool isNext);
    /// Changes the volume by `way` within `time` seconds, then calls `finish`. To fade out, `way` is
    /// negative.
    static Routine Fade(std::weak_ptr<CoreAudioSource> fading, float way, float time,
                        std::function<void()> finish);

    Sounds InSequence(const Sounds& sounds) const;
    void TakeNextSound(bool isNext);
    void TakeSource();
    void ReturnSource();
    void SetDefaultValuesForSound();

    void LoadSound(bool isNext);
    void OnAudioClipLoaded(std::shared_ptr<platform::Clip> clip, bool isNext);
    void WhenLoaded(std::function<void()> call);

    void Begin(float startTime);
    bool HasEnded() const;
    void OnSoundEnded();
    void Finish();
    float StopFade();  ///< returns the volume that the sound had before the fade

    Setup setup;
    AudioService* audioService = nullptr;
    std::shared_ptr<SoundData> soundData = std::make_shared<SoundData>();
    std::deque<std::shared_ptr<SoundData>> clipsToPlay;  ///< the sounds after the current one

    Ref<SceneObject> carrierObject;
    Ref<platform::SoundSource> audioSource;
    Action<> playCallback;
    bool isPaused = false;
    bool isWatched = false;    ///< the Supervisor will call OnSoundEnded()
    bool stopsAtOnce = false;  ///< Stop() was called before the clip was loaded

    std::string tag;
    std::shared_ptr<SmartProperty<bool>> tagMuted;                       ///< null if the sound has no tag
    std::shared_ptr<SmartProperty<float>> tagVolume, tagMuteFadeVolume;  ///< null if the sound has no tag
    std::shared_ptr<SmartProperty<float>> typeMuteFadeVolume;
    float volume = 1;
    bool isVolumeOfTagFade = false;

    Routine fade;
    std::optional<float> volumeBeforeFade;
};

}  // namespace Veltrane::Audio
