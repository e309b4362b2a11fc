#include "sdk/audio/AudioService.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "platform/device/Device.h"
#include "platform/resources/Resources.h"
#include "sdk/audio/Supervisor.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/json/Exceptions.h"
#include "sdk/log/Log.h"

namespace Veltrane::Audio {
namespace {

bool IsThere(SceneObject* targetObject) {
    if (targetObject) return true;
    Exceptions::Throw(ArgumentError(
        "The referenced object is null. To play a sound without an object use a Play() that takes "
        "none. Parameter name: targetObject"));
    return false;
}

}  // namespace

void IAudioService::Describe(TypeBuilder<IAudioService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/audioServiceType",
                                      "Veltrane.Audio.AudioService"})
        .With(ServiceInitializationConfigurationAttribute{true});
}

void AudioService::Describe(TypeBuilder<AudioService>& type) {
    type.FormerlyKnownAs("Veltrane.Audio.CoreAudio")
        .With(RequiredServicesAttribute::Of<Host::IBehaviourHostService>())
        .With(InitializeAfterServicesAttribute{
            {"Veltrane.ILoggerConfiguratorService", "Veltrane.Data.IDataService"}});
}

void AudioService::Initialize(std::function<void(bool)> callback) {
    audioConfigNode = Core::Config->GetConfigNode<Configuration::AudioConfigNode>(
        Configuration::AudioConfigNode::ConfigKey);
    ReadLevels(*audioConfigNode);
    applicationPaused = Device::Current().isPaused;
    applicationFocused = Device::Current().hasFocus;
    auto host = Core::GetService<Host::IBehaviourHostService>();
    pauseChange = host->ApplicationPause().Add([](bool isPaused) { applicationPaused = isPaused; });
    focusChange = host->ApplicationFocus().Add([](bool hasFocus) { applicationFocused = hasFocus; });
    Log::Info("Core Audio service initialized.");
    callback(true);
}

void AudioService::Deinitialize(std::function<void()> callback) {
    ForEachSource([](CoreAudioSource& source) { source.LetGo(); });
    if (audioSourceObjectPool) audioSourceObjectPool->Clear();
    if (audio3DObjectPool) audio3DObjectPool->Clear();
    audioSourceObjectPool = nullptr;
    audio3DObjectPool = nullptr;
    resources.clear();
    Supervisor::Deinitialize();
    ForgetLevels();
    audioConfigNode = nullptr;
    pauseChange.Disconnect();
    focusChange.Disconnect();
    callback();
}

AudioSourceObjectPool& AudioService::AudioSourcePool() {
    if (!audioSourceObjectPool) {
        audioSourceObjectPool = std::make_unique<AudioSourceObjectPool>();
        if (audioConfigNode)
            audioSourceObjectPool->Populate(uint32_t(std::max(audioConfigNode->audioSourcePoolSize, 0)));
    }
    return *audioSourceObjectPool;
}

Audio3DObjectPool& AudioService::Audio3DPool() {
    if (!audio3DObjectPool) {
        audio3DObjectPool = std::make_unique<Audio3DObjectPool>();
        if (audioConfigNode)
            audio3DObjectPool->Populate(uint32_t(std::max(audioConfigNode->audio3DPoolSize, 0)));
    }
    return *audio3DObjectPool;
}

std::shared_ptr<Clip> AudioService::LoadResource(const std::string& path) {
    auto& clip = resources[path];
    if (!clip) clip = Resources::Current().LoadClip(path);
    return clip;
}

// Sounds by key

/// Skips sounds and groups that are null: a configuration patch may have removed them.
CoreAudioSource::Sounds AudioService::GetSoundData(std::string_view key) {
    auto& sounds = audioConfigNode->soundsData;
    CoreAudioSource::Sounds found;
    for (auto& group : audioConfigNode->soundGroupsData) {
        if (!group || group->groupKey != key) continue;
        for (auto& soundKey : group->soundsKeys.keys) {
            auto sound = std::ranges::find_if(sounds, [&](auto& one) { return one && one->key == soundKey; });
            if (sound == sounds.end())
                throw ArgumentError(Format("The sound group '{0}' has no sound '{1}'.", key, soundKey));
            if (group->overridePlaybackDataForSounds) (*sound)->soundPlaybackData = group->soundPlaybackData;
            (*sound)->sequenceOfPlay = group->sequenceOfPlay;
            found.push_back(*sound);
        }
        return found;
    }
    std::ranges::copy_if(sounds, std::back_inserter(found),
                         [&](auto& sound) { return sound && sound->key == key; });
    if (found.empty()) {
        Log::ErrorFormat("There is no sound with a key: '{0}' in the Audio Config Node.", key);
    }
    return found;
}

AudioService::Handle AudioService::Make(CoreAudioSource::Setup setup) {
    if (!Core::IsInitialized() || Core::IsDeinitializing() || !audioConfigNode)
        return CoreAudioSource::Create(nullptr, {}, std::move(setup));
    auto sounds = GetSoundData(setup.soundKey);
    return sounds.empty() ? nullptr : CoreAudioSource::Create(this, sounds, std::move(setup));
}

AudioService::Source AudioService::StartPlaying(CoreAudioSource::Setup setup, Action<> callback,
                                                float startTime) {
    auto handle = Make(std::move(setup));
    if (handle) handle->Play(std::move(callback), startTime);
    return handle;
}

AudioService::Source AudioService::StartFadingIn(CoreAudioSource::Setup setup, float fadeTime,
                                                 Action<> callback) {
    auto handle = Make(std::move(setup));
    if (handle) handle->FadeIn(fadeTime, std::move(callback));
    return handle;
}

AudioService::Source AudioService::Play(std::string_view key, Action<> playbackEndedCallback) {
    return StartPlaying({std::string(key), true}, std::move(playbackEndedCallback));
}

AudioService::Source AudioService::Play(std::string_view key, Group group, Action<> playbackEndedCallback) {
    return StartPlaying({std::string(key), true, {}, true, std::move(group)},
                        std::move(playbackEndedCallback));
}

AudioService::Source AudioService::Play(std::string_view key, float startTime) {
    return StartPlaying({std::string(key), true}, {}, startTime);
}

AudioService::Source AudioService::Play(std::string_view key, float startTime, Group group) {
    return StartPlaying({std::string(key), true, {}, true, std::move(group)}, {}, startTime);
}

AudioService::Source AudioService::Play(std::string_view key, SceneObject* targetObject,
                                        Action<> playbackEndedCallback) {
    if (!IsThere(targetObject)) return nullptr;
    return StartPlaying({std::string(key), true, targetObject}, std::move(playbackEndedCallback));
}

AudioService::Source AudioService::Play(std::string_view key, Group group, SceneObject* targetObject,
                                        Action<> playbackEndedCallback) {
    if (!IsThere(targetObject)) return nullptr;
    return StartPlaying({std::string(key), true, targetObject, true, std::move(group)},
                        std::move(playbackEndedCallback));
}

AudioService::Source AudioService::FadeIn(std::string_view key, float fadeTime,
                                          Action<> playbackEndedCallback) {
    return StartFadingIn({std::string(key), true}, fadeTime, std::move(playbackEndedCallback));
}

AudioService::Source AudioService::FadeIn(std::string_view key, float fadeTime, Group group,
                                          Action<> playbackEndedCallback) {
    return StartFadingIn({std::string(key), true, {}, true, std::move(group)}, fadeTime,
                         std::move(playbackEndedCallback));
}

AudioService::Source AudioService::FadeIn(std::string_view key, float fadeTime, SceneObject* targetObject,
                                          Action<> playbackEndedCallback) {
    return StartFadingIn({std::string(key), true, targetObject}, fadeTime, std::move(playbackEndedCallback));
}

AudioService::Source AudioService::FadeIn(std::string_view key, float fadeTime, Group group,
                                          SceneObject* targetObject, Action<> playbackEndedCallback) {
    return StartFadingIn({std::string(key), true, targetObject, true, std::move(group)}, fadeTime,
                         std::move(playbackEndedCallback));
}

AudioService::Source AudioService::GetAudioSource(std::string_view key, SceneObject* targetObject) {
    return Make({std::string(key), false, targetObject});
}

AudioService::Source AudioService::GetAudioSource(std::string_view key, Group group) {
    return Make({std::string(key), false, {}, true, std::move(group)});
}

AudioService::Source AudioService::GetAudioSource(std::string_view key, SceneObject* targetObject,
                                                  Group group) {
    return Make({std::string(key), false, targetObject, true, std::move(group)});
}

void AudioService::DeleteCoreAudioSource(Source& coreAudioSource) {
    if (auto handle = std::dynamic_pointer_cast<CoreAudioSource>(coreAudioSource)) handle->Destroy();
    coreAudioSource = nullptr;
}

const IPredefinedSounds& AudioService::PredefinedSounds() const {
    static const Audio::PredefinedSounds undefined;
    return audioConfigNode ? audioConfigNode->predefinedSounds : undefined;
}

// Sounds from bundles

AudioService::LoadedKeys AudioService::LoadAssetBundleSounds(const std::shared_ptr<Bundle>& bundle) {
    if (bundle && audioConfigNode) return assetBundleSoundLoader->Load(audioConfigNode->soundsData, *bundle);
    Log::Error("Unable to load sounds assets from a given AssetBundle.");
    return std::nullopt;
}

void AudioService::LoadAssetBundleSoundsAsync(std::shared_ptr<Bundle> bundle,
                                              std::function<void(const LoadedKeys&)> audioAssetsLoaded) {
    if (bundle && audioConfigNode) {
        assetBundleSoundLoader->LoadAsync(audioConfigNode->soundsData, std::move(bundle),
                                          std::move(audioAssetsLoaded));
    } else {
        Log::Error("Unable to load sounds assets a from given AssetBundle.");
    }
}

void AudioService::UnloadAssetBundleSounds(const LoadedKeys& loadedSoundsKeys) {
    assetBundleSoundLoader->Unload(loadedSoundsKeys);
}

// Global mixer group

void AudioService::SetGlobalAudioMixerGroup(Group mixerGroup) {
    if (!mixerGroup) {
        Log::Warning("Unable to find specified AudioMixerGroup.");
        return;
    }
    audioMixerGroup = std::move(mixerGroup);
    ForEachSource([](CoreAudioSource& source) { source.UpdateMixerGroup(); });
}

void AudioService::ResetOutputAudioMixerGroup() {
    audioMixerGroup = nullptr;
    ForEachSource([](CoreAudioSource& source) { source.UpdateMixerGroup(); });
}

void RegisterAudioService(TypeRegistry& types) {
    types.AddInterface<IAudioService, IAsyncCoreService>("Veltrane.Audio.IAudioService");
    types.Add<AudioService, AsyncCoreService, IAudioService>("Veltrane.Audio.AudioService");
}

}  // namespace Veltrane::Audio
