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

/// Plays sounds. The configuration gives each sound a key:
///
///     Core::Audio->Play("take_money");
///     Core::Audio->Play("car_hit", &car);               // follows the object
///     auto music = Core::Audio->FadeIn("music_city", 2);
///     music->FadeOut(2);
///
/// A sound has a type and may have a tag. Its loudness is the product of its own volume, the volumes of its
/// type and tag, and the master volume. Volumes and mutes are saved. Fade times are seconds of real time; 0
/// means no fade. While effects (SoundType::Sfx) are muted, new ones don't start, and their callbacks aren't
/// called. Main thread only.
class IAudioService : public virtual IAsyncCoreService {
public:
    /// A playing sound. The methods below return null if no sound has the given key.
    using Source = std::shared_ptr<ICoreAudioSource>;
    /// The mixer group that a sound uses in place of the global one. If null, the sound uses no group.
    using Group = std::shared_ptr<MixerGroup>;

    static void Describe(TypeBuilder<IAudioService>& type);

    /// Raised when a tag is muted (true) or unmuted (false), but only if this happens without a fade.
    Signal<const std::string&, bool> MutedAudioWithTag;
    Signal<SoundType, bool> MutedAudioType;
    Signal<bool> MutedAllAudio;

    // Play a sound. You needn't keep the result. The sound follows `targetObject`, which must not be null.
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

    /// Creates a sound that doesn't play yet. The caller owns it and ends it with DeleteCoreAudioSource().
    /// `targetObject` may be null.
    virtual Source GetAudioSource(std::string_view key, SceneObject* targetObject = nullptr) = 0;
    virtual Source GetAudioSource(std::string_view key, Group audioMixerGroup) = 0;
    virtual Source GetAudioSource(std::string_view key, SceneObject* targetObject, Group audioMixerGroup) = 0;
    virtual void DeleteCoreAudioSource(Source& coreAudioSource) = 0;  ///< sets the argument to null

    virtual const IPredefinedSounds& PredefinedSounds() const = 0;

    // Mute all sounds, or those with a type or a tag
    virtual void SetMute(bool isMuted, float fadeTime = 0) = 0;
    virtual void SetMute(bool isMuted, SoundType soundType, float fadeTime = 0) = 0;
    virtual void SetMute(bool isMuted, std::string_view tag, float fadeTime = 0) = 0;
    /// Mutes everything during an interruption. It isn't saved. Calls are counted: the mute ends after as
    /// many calls with false as with true.
    virtual void SetMuteTemporary(bool mute, float fadeTime = 0) = 0;
    /// Older name of SetMuteTemporary().
    void SetTemporaryMute(bool mute, float fadeTime = 0) { SetMuteTemporary(mute, fadeTime); }
    virtual bool IsMuted() const = 0;  ///< also true during a temporary mute
    virtual bool IsMuted(SoundType soundType) const = 0;
    virtual bool IsMuted(std::string_view tag) const = 0;

    // The volume of all sounds, or of those with a type or a tag, 0 to 1
    virtual void SetVolume(float volume) = 0;
    virtual void SetVolume(float volume, SoundType soundType) = 0;
    /// Also sets the own volume of all current sounds with this tag. So the volume affects them twice.
    virtual void SetVolume(float volume, std::string_view tag) = 0;
    virtual float GetVolume() const = 0;
    virtual float GetVolume(SoundType soundType) const = 0;
    virtual float GetVolume(std::string_view tag) const = 0;

    // Sounds whose files are in a bundle. They can be played only after they were loaded.
    using LoadedKeys = std::optional<std::vector<std::string>>;  ///< nullopt if loading failed
    virtual LoadedKeys LoadAssetBundleSounds(const std::shared_ptr<Bundle>& bundle) = 0;
    virtual void LoadAssetBundleSoundsAsync(std::shared_ptr<Bundle> bundle,
                                            std::function<void(const LoadedKeys&)> audioAssetsLoaded) = 0;
    virtual void UnloadAssetBundleSounds(const LoadedKeys& loadedSoundsKeys) = 0;

    // The global mixer group: used by all sounds that have no group of their own
    virtual void SetGlobalAudioMixerGroup(Group mixerGroup) = 0;
    virtual void ResetOutputAudioMixerGroup() = 0;
};

}  // namespace Veltrane::Audio

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Audio::IAudioService> Audio;
}
