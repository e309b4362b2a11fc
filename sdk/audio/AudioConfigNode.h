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

/// What is played if several sounds have the same key or belong to one group.
enum class SequenceOfPlay : int32_t {
    PlayOneRandomSound = 0,
    PlayAllSoundsRandomlyOneByOne = 1,
    PlayOneSound = 2,  ///< each call plays the next sound, even after a restart of the program
    PlayAllSoundsOneByOne = 3,
};
void DescribeType(TypeBuilder<SequenceOfPlay>& type);

/// How the loudness falls with distance. Custom is treated like Logarithmic.
enum class RolloffMode : int32_t { Logarithmic = 0, Linear = 1, Custom = 2 };
void DescribeType(TypeBuilder<RolloffMode>& type);

/// Where the audio file of a sound is. These are the values of SoundData::soundSource.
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

    // Not used, because the platform has neither audio effects nor reverb
    bool bypassEffects = false;
    bool bypassListenerEffects = false;
    bool bypassReverbZones = false;
    float reverbZoneMix = 1;

    float defaultPitch = 1;
    float defaultVolume = 1;
    bool loop = false;
    int32_t priority = 128;  ///< if too many sounds play, those with the highest numbers fall silent
    float stereoPan = 0;     ///< -1 left, 1 right
    float spatialBlend = 0;  ///< 0: equally loud everywhere, 1: heard from its object's position

    // Used only if spatialBlend is above 0
    float dopplerLevel = 1;   ///< strength of the Doppler effect; 1 is natural
    int32_t minDistance = 0;  ///< metres; up to this distance, the sound has its full volume
    /// Metres. Beyond this distance, the sound is silent with RolloffMode::Linear. With the other modes, it
    /// doesn't get any quieter there.
    int32_t maxDistance = 500;
    RolloffMode roloffMode = RolloffMode::Logarithmic;
    int32_t spread = 0;  ///< degrees: the angle from which the sound seems to come; 0: from a point
};

struct SoundData {
    static void Describe(TypeBuilder<SoundData>& type);
    std::string key;              ///< several sounds may have the same key, see SequenceOfPlay
    std::string pathToAudioFile;  ///< with the file's extension, except for SoundSource::Resources
    SequenceOfPlay sequenceOfPlay = SequenceOfPlay::PlayOneSound;
    SoundPlaybackData soundPlaybackData;
    std::string soundSource = SoundSource::Resources;
    std::string tag;  ///< sounds with the same tag can be muted and made quieter together; may be empty
    SoundType type = SoundType::Sfx;
};

struct SoundGroupSoundsKeys {
    static void Describe(TypeBuilder<SoundGroupSoundsKeys>& type);
    std::vector<std::string> keys;
};

/// Several sounds that are played by one key. Playing the group overwrites settings of its sounds. These
/// settings then also apply when a sound is played by its own key.
struct SoundGroupData {
    static void Describe(TypeBuilder<SoundGroupData>& type);
    std::string groupKey;  ///< takes precedence over sounds with the same key
    /// If set, soundPlaybackData replaces the playback data of the sounds.
    bool overridePlaybackDataForSounds = false;
    SequenceOfPlay sequenceOfPlay = SequenceOfPlay::PlayOneRandomSound;
    SoundPlaybackData soundPlaybackData;
    SoundGroupSoundsKeys soundsKeys;
};

/// The configuration of all sounds and of the audio service.
class AudioConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "audio";
    static void Describe(TypeBuilder<AudioConfigNode>& type);
    std::string_view Key() const override { return ConfigKey; }

    int32_t audio3DPoolSize = 5;
    int32_t audioSourcePoolSize = 5;
    float defaultMasterVolume = 1;
    /// Must contain an entry for every SoundType, or else the audio service can't start.
    std::vector<SoundTypeVolume> defaultSoundsTypesVolumes{
        {SoundType::Sfx, 1}, {SoundType::Music, 1}, {SoundType::Voice, 1}};
    bool disableDataServiceWarning = false;  ///< used only by the configuration editor
    /// After a slow frame, a fade advances by the time of at most this many frames at the target frame rate.
    /// So the volume doesn't jump.
    int32_t maximumFadeStepInFrames = 3;
    std::string masterVolumeConfigurationKey = "masterVolume";  ///< key of the volume in the save data
    std::string musicVolumeConfigurationKey = "musicVolume";    ///< key of the volume in the save data
    Audio::PredefinedSounds predefinedSounds;
    std::string sfxVolumeConfigurationKey = "sfxVolume";  ///< key of the volume in the save data
    std::vector<std::shared_ptr<SoundGroupData>> soundGroupsData;
    std::vector<std::shared_ptr<SoundData>> soundsData;
    std::string voiceVolumeConfigurationKey = "voiceVolume";  ///< key of the volume in the save data
};

/// Further sounds, which MergeTo() adds to an AudioConfigNode.
struct AudioConfigNodeExtension : ConfigNodeExtension {
    static void Describe(TypeBuilder<AudioConfigNodeExtension>& type);
    std::vector<std::shared_ptr<SoundGroupData>> soundGroupsData;
    std::vector<std::shared_ptr<SoundData>> soundsData;

    const Type& ExtendedType() const override { return TypeOf<AudioConfigNode>(); }
    void MergeTo(ConfigNode& node) const override;  ///< throws std::bad_cast if it isn't an AudioConfigNode
};

// Attributes of fields for which the configuration editor offers a list of sounds, sources or files

struct SoundKeyAttribute : SelectorAttribute {
    bool includeGroups = false;
};
struct SoundSourceAttribute : SelectorAttribute {};
struct SoundObjectPathAttribute : AssetPathAttribute {};

}  // namespace Veltrane::Audio::Configuration
