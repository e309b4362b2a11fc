#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/core/Routine.h"
#include "sdk/audio/AudioConfigNode.h"
#include "sdk/audio/IAudioService.h"

namespace Veltrane::Audio {

/// Loads clips from bundles and keeps them by the keys of their sounds. Sounds whose file isn't in the bundle
/// are skipped. If two sounds have the same key, only the first one is loaded. If any file is damaged, or a
/// key is loaded already, nothing of the bundle is loaded.
class AssetBundleSoundLoader : public std::enable_shared_from_this<AssetBundleSoundLoader> {
public:
    using Sounds = std::vector<std::shared_ptr<Configuration::SoundData>>;
    using Keys = IAudioService::LoadedKeys;
    using Callback = std::function<void(const Keys&)>;

    /// `soundsData` contains all sounds of the configuration. Returns the keys that were loaded.
    Keys Load(const Sounds& soundsData, const Bundle& bundle);
    /// Loads in the background. If another LoadAsync() is running, waits for its end first.
    void LoadAsync(Sounds audioData, std::shared_ptr<Bundle> bundle, Callback soundsAssetsLoaded);
    void Unload(const Keys& soundsAssetsToUnload);

    bool IsEmpty() const { return loadedAudioClips.empty(); }
    std::shared_ptr<Clip> Find(const std::string& key) const;

    /// Returns the sounds whose files are in the bundle.
    static Sounds PrepareAudioAssetsToLoad(const Sounds& audioData, const Bundle& bundle);
    static std::string GetPathInAssetBundle(std::string_view path) { return "assets/" + std::string(path); }

private:
    using Clips = std::unordered_map<std::string, std::shared_ptr<Clip>>;

    static Routine LoadOneByOne(std::shared_ptr<AssetBundleSoundLoader> loader, Sounds sounds,
                                std::shared_ptr<Bundle> bundle, Callback loaded);
    /// Lists the keys of `sounds` that are already loaded, for the log: "a, b". Empty if there are none.
    std::string DuplicatedKeys(const Sounds& sounds) const;
    Keys Keep(const Sounds& sounds, Clips clips);

    Clips loadedAudioClips;
    bool isLoading = false;
};

}  // namespace Veltrane::Audio
