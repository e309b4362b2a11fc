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

/// Plays the sounds under one key on a source of the platform. The service manages those that it starts
/// itself: their sources come from its pools and go back when the last sound has ended.
class CoreAudioSource : public ICoreAudioSource, public std::enable_shared_from_this<CoreAudioSource> {
public:
    using SoundData = Configuration::SoundData;
    using Sounds = std::vector<std::shared_ptr<SoundData>>;

    struct Setup {
        std::string soundKey;  ///< as it was asked for: a group's or a sound's
        bool isManagedByAudioService = false;
        Ref<SceneObject> targetObject = {};
        bool overwriteAudioMixerGroup = false;  ///< its own goes before that of all sounds
        std::shared_ptr<MixerGroup> audioMixerGroup = {};
    };
    /// Already among the service's sounds. Without a service it stays empty and silent.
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

    // For the service
    void UpdateVolume();
    void UpdateMixerGroup();
    void SetVolumeByTagFade(float value);
    bool IsVolumeOfTagFade() const { return isVolumeOfTagFade; }
    void Destroy();  ///< the caller's own; a managed one ignores it
    void LetGo();    ///< the service ends, and takes its pools with it

private:
    explicit CoreAudioSource(Setup setup) : setup(std::move(setup)) {}

    static Routine LoadFromStreamingAssets(std::shared_ptr<CoreAudioSource> sound, bool isNext);
    /// Down from where it is, or up from silence, by so much.
    static Routine Fade(std::weak_ptr<CoreAudioSource> fading, float way, float time,
                        std::function<void()> finish);

    Sounds InSequence(const Sounds& sounds) const;
    void TakeNextSound(bool isNext);
    void TakeSource();
    void ReturnSource();
    void SetDefaultValuesForSound();
    void ReadTag();

    void LoadSound(bool isNext);
    void OnAudioClipLoaded(std::shared_ptr<platform::Clip> clip, bool isNext);
    void WhenLoaded(std::function<void()> call);

    void Begin(float startTime);
    bool HasEnded() const;
    void OnSoundEnded();
    void Finish();
    float StopFade();  ///< gives the volume from before it

    Setup setup;
    AudioService* audioService = nullptr;
    std::shared_ptr<SoundData> soundData = std::make_shared<SoundData>();
    std::deque<std::shared_ptr<SoundData>> clipsToPlay;

    Ref<SceneObject> carrierObject;
    Ref<platform::SoundSource> audioSource;
    Action<> playCallback;
    bool isPaused = false;
    bool isWatched = false;
    bool stopsAtOnce = false;  ///< it was stopped while its clip was still on its way

    std::string tag;
    std::shared_ptr<SmartProperty<bool>> tagMuted;  ///< these are none without a tag
    std::shared_ptr<SmartProperty<float>> tagVolume, tagMuteFadeVolume;
    std::shared_ptr<SmartProperty<float>> typeMuteFadeVolume;
    float volume = 1;
    bool isVolumeOfTagFade = false;

    Routine fade;
    std::optional<float> volumeBeforeFade;
};

}  // namespace Veltrane::Audio
