#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "platform/core/Signal.h"
#include "sdk/audio/AssetBundleSoundLoader.h"
#include "sdk/audio/AudioLevels.h"
#include "sdk/audio/CoreAudioSource.h"
#include "sdk/audio/SourcePools.h"

namespace Veltrane::Audio {

/// Implements Core::Audio: finds sounds in the configuration by their keys and plays them.
class AudioService : public AsyncCoreService, public AudioLevels {
public:
    static void Describe(TypeBuilder<AudioService>& type);

    Source Play(std::string_view key, Action<> playbackEndedCallback = {}) override;
    Source Play(std::string_view key, Group audioMixerGroup, Action<> playbackEndedCallback = {}) override;
    Source Play(std::string_view key, float startTime) override;
    Source Play(std::string_view key, float startTime, Group audioMixerGroup) override;
    Source Play(std::string_view key, SceneObject* targetObject,
                Action<> playbackEndedCallback = {}) override;
    Source Play(std::string_view key, Group audioMixerGroup, SceneObject* targetObject,
                Action<> playbackEndedCallback = {}) override;

    Source FadeIn(std::string_view key, float fadeTime, Action<> playbackEndedCallback = {}) override;
    Source FadeIn(std::string_view key, float fadeTime, Group audioMixerGroup,
                  Action<> playbackEndedCallback = {}) override;
    Source FadeIn(std::string_view key, float fadeTime, SceneObject* targetObject,
                  Action<> playbackEndedCallback = {}) override;
    Source FadeIn(std::string_view key, float fadeTime, Group audioMixerGroup, SceneObject* targetObject,
                  Action<> playbackEndedCallback = {}) override;

    Source GetAudioSource(std::string_view key, SceneObject* targetObject = nullptr) override;
    Source GetAudioSource(std::string_view key, Group audioMixerGroup) override;
    Source GetAudioSource(std::string_view key, SceneObject* targetObject, Group audioMixerGroup) override;
    void DeleteCoreAudioSource(Source& coreAudioSource) override;

    const IPredefinedSounds& PredefinedSounds() const override;

    LoadedKeys LoadAssetBundleSounds(const std::shared_ptr<Bundle>& bundle) override;
    void LoadAssetBundleSoundsAsync(std::shared_ptr<Bundle> bundle,
                                    std::function<void(const LoadedKeys&)> audioAssetsLoaded) override;
    void UnloadAssetBundleSounds(const LoadedKeys& loadedSoundsKeys) override;

    void SetGlobalAudioMixerGroup(Group mixerGroup) override;
    void ResetOutputAudioMixerGroup() override;
    const Group& GlobalAudioMixerGroup() const { return audioMixerGroup; }

    // The pools are created on first use.
    AudioSourceObjectPool& AudioSourcePool();
    Audio3DObjectPool& Audio3DPool();
    /// Loads a clip, which then stays in memory. Returns null if there is no such file.
    std::shared_ptr<Clip> LoadResource(const std::string& path);
    AssetBundleSoundLoader& BundleSounds() { return *assetBundleSoundLoader; }

    // State of the application, updated while the service runs
    static inline bool applicationPaused = false;
    static inline bool applicationFocused = true;

protected:
    void Initialize(std::function<void(bool succeeded)> callback) override;
    void Deinitialize(std::function<void()> callback) override;

private:
    using Handle = std::shared_ptr<CoreAudioSource>;

    /// Returns the sounds of a group or, if no group has this key, all sounds with the key. If there are
    /// none, logs an error. Writes settings of the group into its sounds. Throws ArgumentError if the group
    /// names a sound that doesn't exist.
    static CoreAudioSource::Sounds GetSoundData(std::string_view key);
    /// Returns null if there is no such sound. While the SDK doesn't run, returns a handle that stays silent.
    Handle Make(CoreAudioSource::Setup setup);
    Source StartPlaying(CoreAudioSource::Setup setup, Action<> callback, float startTime = 0);
    Source StartFadingIn(CoreAudioSource::Setup setup, float fadeTime, Action<> callback);

    static inline std::shared_ptr<Configuration::AudioConfigNode> audioConfigNode;
    Group audioMixerGroup;
    std::shared_ptr<AssetBundleSoundLoader> assetBundleSoundLoader =
        std::make_shared<AssetBundleSoundLoader>();
    std::unordered_map<std::string, std::shared_ptr<Clip>> resources;
    std::unique_ptr<AudioSourceObjectPool> audioSourceObjectPool;
    std::unique_ptr<Audio3DObjectPool> audio3DObjectPool;
    ScopedConnection pauseChange, focusChange;
};

}  // namespace Veltrane::Audio
