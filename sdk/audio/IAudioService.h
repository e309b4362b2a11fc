#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sdk/audio/ICoreAudioSource.h"
#include "sdk/audio/PredefinedSounds.h"
#include "sdk/audio/SoundType.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"

namespace platform {
class Bundle;
}

namespace Veltrane::Audio {

/// Sounds by the keys of the configuration:
///
///     Core::Audio->Play("take_money");
///     Core::Audio->Play("car_hit", &car);               // follows the object
///     auto music = Core::Audio->FadeIn("music_city", 2);
///     music->FadeOut(2);
///
/// Each has a type and maybe a tag, and is as loud as its own volume, those of both and the master volume
/// together. Volumes and mutes are saved. Fade times are seconds of real time; none means at once. While
/// effects are muted, new ones don't start and their callbacks don't come. Main thread only.
class IAudioService : public virtual IAsyncCoreService {
public:
    using Source = std::shared_ptr<ICoreAudioSource>;  ///< none when there is no such sound
    using Group = std::shared_ptr<MixerGroup>;  ///< instead of that of all sounds, also when it is none

    static void Describe(TypeBuilder<IAudioService>& type);

    Signal<const std::string&, bool> MutedAudioWithTag;  ///< at once, not by a fade
    Signal<SoundType, bool> MutedAudioType;
    Signal<bool> MutedAllAudio;

    // Play. Nobody has to keep the result. A target object must be there.
    virtual Source Play(std::string_view key, Action<> playbackEndedCallback = {}) = 0;
    virtual Source Play(std::string_view key, Group audioMixerGroup, Action<> playbackEndedCallback = {}) = 0;
    virtual Source Play(std::string_view key, float startTime) = 0;
    virtual Source Play(std::string_view key, float startTime, Group audioMixerGroup) = 0;
    virtual Source Play(std::string_view key, SceneObject* targetObject,
                        Action<> playbackEndedCallback = {}) = 0;
    virtual Source Play(std::string_view key, Group audioMixerGroup, SceneObject* targetObject,
                        Action<> playbackEndedCallback = {}) = 0;

    virtual Source FadeIn(std::string_view key, float fadeTime, Action<> playbackEndedCallback = {}) = 0;
    virtual Source FadeIn(std::string_view key, float fadeTime, Group audioMixerGroup,
                          Action<> playbackEndedCallback = {}) = 0;
    virtual Source FadeIn(std::string_view key, float fadeTime, SceneObject* targetObject,
                          Action<> playbackEndedCallback = {}) = 0;
    virtual Source FadeIn(std::string_view key, float fadeTime, Group audioMixerGroup,
                          SceneObject* targetObject, Action<> playbackEndedCallback = {}) = 0;

    /// The caller's own, not yet playing.
    virtual Source GetAudioSource(std::string_view key, SceneObject* targetObject = nullptr) = 0;
    virtual Source GetAudioSource(std::string_view key, Group audioMixerGroup) = 0;
    virtual Source GetAudioSource(std::string_view key, SceneObject* targetObject, Group audioMixerGroup) = 0;
    virtual void DeleteCoreAudioSource(Source& coreAudioSource) = 0;  ///< the reference is none afterwards

    virtual const IPredefinedSounds& PredefinedSounds() const = 0;

    // Mute
    virtual void SetMute(bool isMuted, float fadeTime = 0) = 0;
    virtual void SetMute(bool isMuted, SoundType soundType, float fadeTime = 0) = 0;
    virtual void SetMute(bool isMuted, std::string_view tag, float fadeTime = 0) = 0;
    /// For interruptions, never saved. Counts: it takes as many calls to end it.
    virtual void SetMuteTemporary(bool mute, float fadeTime = 0) = 0;
    void SetTemporaryMute(bool mute, float fadeTime = 0) {
        SetMuteTemporary(mute, fadeTime);
    }  ///< older name
    virtual bool IsMuted() const = 0;  ///< also temporarily
    virtual bool IsMuted(SoundType soundType) const = 0;
    virtual bool IsMuted(std::string_view tag) const = 0;

    // Volume, 0 to 1
    virtual void SetVolume(float volume) = 0;
    virtual void SetVolume(float volume, SoundType soundType) = 0;
    /// Also becomes the own volume of the sounds that have the tag now: they are lowered twice.
    virtual void SetVolume(float volume, std::string_view tag) = 0;
    virtual float GetVolume() const = 0;
    virtual float GetVolume(SoundType soundType) const = 0;
    virtual float GetVolume(std::string_view tag) const = 0;

    // Sounds that a bundle brings: only loaded ones can be played
    using LoadedKeys = std::optional<std::vector<std::string>>;  ///< none when it failed
    virtual LoadedKeys LoadAssetBundleSounds(const std::shared_ptr<Bundle>& bundle) = 0;
    virtual void LoadAssetBundleSoundsAsync(std::shared_ptr<Bundle> bundle,
                                            std::function<void(const LoadedKeys&)> audioAssetsLoaded) = 0;
    virtual void UnloadAssetBundleSounds(const LoadedKeys& loadedSoundsKeys) = 0;

    // What all sounds go through
    virtual void SetGlobalAudioMixerGroup(Group mixerGroup) = 0;
    virtual void ResetOutputAudioMixerGroup() = 0;
};

}  // namespace Veltrane::Audio

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Audio::IAudioService> Audio;
}
