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

/// Finds sounds by their keys and plays them.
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

    // Made on first use
    AudioSourceObjectPool& AudioSourcePool();
    Audio3DObjectPool& Audio3DPool();
    std::shared_ptr<Clip> LoadResource(const std::string& path);  ///< read once
    AssetBundleSoundLoader& BundleSounds() { return *assetBundleSoundLoader; }

    // As the application is now
    static inline bool applicationPaused = false;
    static inline bool applicationFocused = true;

protected:
    void Initialize(std::function<void(bool succeeded)> callback) override;
    void Deinitialize(std::function<void()> callback) override;

private:
    using Handle = std::shared_ptr<CoreAudioSource>;

    /// None, with an error in the log, when there is no such key. Playing a group writes into its sounds.
    static CoreAudioSource::Sounds GetSoundData(std::string_view key);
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
