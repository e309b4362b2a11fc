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

/// The clips that bundles brought, by their sounds' keys. A bundle is loaded as a whole or not at all. Sounds
/// whose file it doesn't hold are left out; of two with one key the first is taken.
class AssetBundleSoundLoader : public std::enable_shared_from_this<AssetBundleSoundLoader> {
public:
    using Sounds = std::vector<std::shared_ptr<Configuration::SoundData>>;
    using Keys = IAudioService::LoadedKeys;
    using Callback = std::function<void(const Keys&)>;

    Keys Load(const Sounds& soundsData, const Bundle& bundle);
    /// One after the other: a further load waits.
    void LoadAsync(Sounds audioData, std::shared_ptr<Bundle> bundle, Callback soundsAssetsLoaded);
    void Unload(const Keys& soundsAssetsToUnload);

    bool IsEmpty() const { return loadedAudioClips.empty(); }
    std::shared_ptr<Clip> Find(const std::string& key) const;

    static Sounds PrepareAudioAssetsToLoad(const Sounds& audioData, const Bundle& bundle);
    static std::string GetPathInAssetBundle(std::string_view path) { return "assets/" + std::string(path); }

private:
    using Clips = std::unordered_map<std::string, std::shared_ptr<Clip>>;

    static Routine LoadOneByOne(std::shared_ptr<AssetBundleSoundLoader> loader, Sounds sounds,
                                std::shared_ptr<Bundle> bundle, Callback loaded);
    std::string DuplicatedKeys(const Sounds& sounds) const;  ///< joined; empty when there are none
    Keys Keep(const Sounds& sounds, Clips clips);

    Clips loadedAudioClips;
    bool isLoading = false;
};

}  // namespace Veltrane::Audio
