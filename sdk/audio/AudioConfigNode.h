#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "sdk/audio/PredefinedSounds.h"
#include "sdk/audio/SoundType.h"
#include "sdk/config/ConfigNode.h"
#include "sdk/config/FieldAttributes.h"

namespace Veltrane::Audio::Configuration {

/// Which of the sounds under one key are played.
enum class SequenceOfPlay : int32_t {
    PlayOneRandomSound = 0,
    PlayAllSoundsRandomlyOneByOne = 1,
    PlayOneSound = 2,  ///< each in its turn, across plays and runs
    PlayAllSoundsOneByOne = 3,
};
void DescribeType(TypeBuilder<SequenceOfPlay>& type);

enum class RolloffMode : int32_t { Logarithmic = 0, Linear = 1, Custom = 2 };
void DescribeType(TypeBuilder<RolloffMode>& type);

/// Where a sound's clip comes from.
struct SoundSource {
    static constexpr const char* Resources = "Resources";
    static constexpr const char* StreamingAssets = "StreamingAssets";
    static constexpr const char* AssetBundle = "AssetBundle";
    static constexpr std::array<std::string_view, 3> GetAllSources() {
        return {Resources, StreamingAssets, AssetBundle};
    }
};

struct SoundTypeVolume {
    static void Describe(TypeBuilder<SoundTypeVolume>& type);
    SoundType type = SoundType::Sfx;
    float volume = 0;
};

struct SoundPlaybackData {
    static void Describe(TypeBuilder<SoundPlaybackData>& type);

    // For effects and reverb, which the platform doesn't have
    bool bypassEffects = false;
    bool bypassListenerEffects = false;
    bool bypassReverbZones = false;
    float reverbZoneMix = 1;

    float defaultPitch = 1;
    float defaultVolume = 1;
    bool loop = false;
    int32_t priority = 128;
    float stereoPan = 0;
    float spatialBlend = 0;  ///< 0: everywhere the same, 1: at its place

    // Only with a spatial blend
    float dopplerLevel = 1;
    int32_t minDistance = 0;
    int32_t maxDistance = 500;
    RolloffMode roloffMode = RolloffMode::Logarithmic;
    int32_t spread = 0;
};

struct SoundData {
    static void Describe(TypeBuilder<SoundData>& type);
    std::string key;              ///< several sounds may share one
    std::string pathToAudioFile;  ///< with its extension, unless it is a resource
    SequenceOfPlay sequenceOfPlay = SequenceOfPlay::PlayOneSound;
    SoundPlaybackData soundPlaybackData;
    std::string soundSource = SoundSource::Resources;
    std::string tag;  ///< sounds with the same one are muted and made softer together
    SoundType type = SoundType::Sfx;
};

struct SoundGroupSoundsKeys {
    static void Describe(TypeBuilder<SoundGroupSoundsKeys>& type);
    std::vector<std::string> keys;
};

/// A key that stands for several sounds. Playing it writes its settings into theirs.
struct SoundGroupData {
    static void Describe(TypeBuilder<SoundGroupData>& type);
    std::string groupKey;  ///< goes before a sound's
    bool overridePlaybackDataForSounds = false;
    SequenceOfPlay sequenceOfPlay = SequenceOfPlay::PlayOneRandomSound;
    SoundPlaybackData soundPlaybackData;
    SoundGroupSoundsKeys soundsKeys;
};

class AudioConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "audio";
    static void Describe(TypeBuilder<AudioConfigNode>& type);
    std::string_view Key() const override { return ConfigKey; }

    int32_t audio3DPoolSize = 5;
    int32_t audioSourcePoolSize = 5;
    float defaultMasterVolume = 1;
    std::vector<SoundTypeVolume> defaultSoundsTypesVolumes{
        {SoundType::Sfx, 1}, {SoundType::Music, 1}, {SoundType::Voice, 1}};  ///< each type must be there
    bool disableDataServiceWarning = false;                                  ///< for the editor
    /// Of the target frame rate: fades wait for a frame that took longer.
    int32_t maximumFadeStepInFrames = 3;
    std::string masterVolumeConfigurationKey = "masterVolume";
    std::string musicVolumeConfigurationKey = "musicVolume";
    Audio::PredefinedSounds predefinedSounds;
    std::string sfxVolumeConfigurationKey = "sfxVolume";
    std::vector<std::shared_ptr<SoundGroupData>> soundGroupsData;
    std::vector<std::shared_ptr<SoundData>> soundsData;
    std::string voiceVolumeConfigurationKey = "voiceVolume";
};

/// Further sounds for the node.
struct AudioConfigNodeExtension : ConfigNodeExtension {
    static void Describe(TypeBuilder<AudioConfigNodeExtension>& type);
    std::vector<std::shared_ptr<SoundGroupData>> soundGroupsData;
    std::vector<std::shared_ptr<SoundData>> soundsData;

    const Type& ExtendedType() const override { return TypeOf<AudioConfigNode>(); }
    void MergeTo(ConfigNode& node) const override;  ///< throws for another kind of node
};

// For the editor, see PickerAttributes.h

struct SoundKeyAttribute : SelectorAttribute {
    bool includeGroups = false;
};
struct SoundSourceAttribute : SelectorAttribute {};
struct SoundObjectPathAttribute : AssetPathAttribute {};

}  // namespace Veltrane::Audio::Configuration
