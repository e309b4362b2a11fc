#include "sdk/audio/AssetBundleSoundLoader.h"

#include <algorithm>

#include "platform/audio/Audio.h"
#include "platform/bundles/Bundle.h"
#include "platform/core/Text.h"
#include "sdk/audio/SupportedSoundFileTypes.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/log/Log.h"

namespace Veltrane::Audio {
namespace {

std::shared_ptr<Clip> LoadClip(const Bundle& bundle, const std::string& path) {
    auto file = bundle.Read(AssetBundleSoundLoader::GetPathInAssetBundle(path));
    return file ? Clip::Decode(*file) : nullptr;
}

void WarnMissing(const Configuration::SoundData& sound) {
    Log::ErrorFormat("The sound '{0}' could not be loaded from the AssetBundle. Nothing is loaded.",
                     sound.key);
}

}  // namespace

AssetBundleSoundLoader::Sounds AssetBundleSoundLoader::PrepareAudioAssetsToLoad(const Sounds& audioData,
                                                                                const Bundle& bundle) {
    std::unordered_map<std::string, Sounds> byAsset;
    for (auto& sound : audioData) {
        if (sound && sound->soundSource == Configuration::SoundSource::AssetBundle)
            byAsset[ToLower(GetPathInAssetBundle(sound->pathToAudioFile))].push_back(sound);
    }
    Sounds held;
    for (auto& asset : bundle.AssetNames()) {
        auto extension = SupportedSoundFileTypes::ExtensionOf(asset);
        if (!std::ranges::count(SupportedSoundFileTypes::AudioExtensions, extension)) continue;
        auto sounds = byAsset.find(asset);
        if (sounds != byAsset.end()) held.insert(held.end(), sounds->second.begin(), sounds->second.end());
    }
    return held;
}

std::string AssetBundleSoundLoader::DuplicatedKeys(const Sounds& sounds) const {
    std::string keys;
    for (auto& sound : sounds) {
        if (!loadedAudioClips.contains(sound->key)) continue;
        if (!keys.empty()) keys += ", ";
        keys += sound->key;
    }
    return keys;
}

AssetBundleSoundLoader::Keys AssetBundleSoundLoader::Keep(const Sounds& sounds, Clips clips) {
    Keys keys(std::in_place);
    for (auto& sound : sounds) {
        auto clip = clips.extract(sound->key);
        if (!clip) continue;  // a second sound with the same key: its clip was already taken
        keys->push_back(sound->key);
        loadedAudioClips.insert(std::move(clip));
    }
    return keys;
}

AssetBundleSoundLoader::Keys AssetBundleSoundLoader::Load(const Sounds& soundsData, const Bundle& bundle) {
    auto sounds = PrepareAudioAssetsToLoad(soundsData, bundle);
    auto duplicated = DuplicatedKeys(sounds);
    if (!duplicated.empty()) {
        Log::ErrorFormat(
            "You are trying to load sound(s) that are already loaded. Please check your configuration. "
            "Duplicated keys: {0}.",
            duplicated);
        return std::nullopt;
    }
    Clips clips;
    for (auto& sound : sounds) {
        if (clips.contains(sound->key)) continue;
        auto clip = LoadClip(bundle, sound->pathToAudioFile);
        if (!clip) {
            WarnMissing(*sound);
            return std::nullopt;
        }
        clips.emplace(sound->key, std::move(clip));
    }
    return Keep(sounds, std::move(clips));
}

void AssetBundleSoundLoader::LoadAsync(Sounds audioData, std::shared_ptr<Bundle> bundle,
                                       Callback soundsAssetsLoaded) {
    auto host = Core::GetService<Host::IBehaviourHostService>();
    if (!soundsAssetsLoaded) soundsAssetsLoaded = [](const Keys&) {};
    host->StartRoutine(LoadOneByOne(shared_from_this(), std::move(audioData), std::move(bundle),
                                    std::move(soundsAssetsLoaded)));
}

Routine AssetBundleSoundLoader::LoadOneByOne(std::shared_ptr<AssetBundleSoundLoader> loader, Sounds sounds,
                                             std::shared_ptr<Bundle> bundle, Callback loaded) {
    while (loader->isLoading) co_yield EndOfFrame();
    loader->isLoading = true;
    // Resets `isLoading` even if the routine is stopped before its end.
    std::shared_ptr<void> finally(nullptr, [&](void*) { loader->isLoading = false; });

    sounds = PrepareAudioAssetsToLoad(sounds, *bundle);
    auto duplicated = loader->DuplicatedKeys(sounds);
    if (!duplicated.empty()) {
        Log::ErrorFormat(
            "You are trying to load already loaded sound(s). Please check your configuration. "
            "Duplicated keys: '{0}'",
            duplicated);
        finally.reset();
        loaded(std::nullopt);
        co_return;
    }
    Clips clips;
    for (auto& sound : sounds) {
        if (clips.contains(sound->key)) continue;
        auto request =
            InBackground([bundle, path = sound->pathToAudioFile] { return LoadClip(*bundle, path); });
        co_yield request;
        auto clip = request.HasFailed() ? nullptr : request.Result();
        if (!clip) {
            WarnMissing(*sound);
            finally.reset();
            loaded(std::nullopt);
            co_return;
        }
        clips.emplace(sound->key, std::move(clip));
    }
    loaded(loader->Keep(sounds, std::move(clips)));
}

void AssetBundleSoundLoader::Unload(const Keys& soundsAssetsToUnload) {
    if (!soundsAssetsToUnload) {
        Log::Warning("List of keys of sounds assets to unload is empty.");
        return;
    }
    size_t unloaded = 0;
    for (auto& key : *soundsAssetsToUnload) unloaded += loadedAudioClips.erase(key);
    if (unloaded == 0) Log::Warning("No sounds to unload!");
}

std::shared_ptr<Clip> AssetBundleSoundLoader::Find(const std::string& key) const {
    auto clip = loadedAudioClips.find(key);
    return clip == loadedAudioClips.end() ? nullptr : clip->second;
}

}  // namespace Veltrane::Audio
