#include "sdk/audio/AudioConfigNode.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane::Audio {

void DescribeType(TypeBuilder<SoundType>& type) {
    type.Row("Sfx", SoundType::Sfx)
        .Row("Music", SoundType::Music)
        .Row("Voice", SoundType::Voice)
        .FormerlyKnownAs("Veltrane.Audio.AudioType");
}

}  // namespace Veltrane::Audio

namespace Veltrane::Audio::Configuration {

void DescribeType(TypeBuilder<SequenceOfPlay>& type) {
    type.Row("PlayOneRandomSound", SequenceOfPlay::PlayOneRandomSound)
        .Row("PlayAllSoundsRandomlyOneByOne", SequenceOfPlay::PlayAllSoundsRandomlyOneByOne)
        .Row("PlayOneSound", SequenceOfPlay::PlayOneSound)
        .Row("PlayAllSoundsOneByOne", SequenceOfPlay::PlayAllSoundsOneByOne);
}

void DescribeType(TypeBuilder<RolloffMode>& type) {
    type.Row("Logarithmic", RolloffMode::Logarithmic)
        .Row("Linear", RolloffMode::Linear)
        .Row("Custom", RolloffMode::Custom);
}

void SoundTypeVolume::Describe(TypeBuilder<SoundTypeVolume>& type) {
    type.Field<&SoundTypeVolume::type>().Field<&SoundTypeVolume::volume>().FormerlyKnownAs(
        "Veltrane.Audio.Configuration.AudioTypesVolume");
}

void SoundPlaybackData::Describe(TypeBuilder<SoundPlaybackData>& type) {
    type.Field<&SoundPlaybackData::bypassEffects>()
        .Field<&SoundPlaybackData::bypassListenerEffects>()
        .Field<&SoundPlaybackData::bypassReverbZones>()
        .Field<&SoundPlaybackData::defaultPitch>()
        .Field<&SoundPlaybackData::defaultVolume>()
        .Field<&SoundPlaybackData::dopplerLevel>()
        .Field<&SoundPlaybackData::loop>()
        .Field<&SoundPlaybackData::maxDistance>()
        .Field<&SoundPlaybackData::minDistance>()
        .Field<&SoundPlaybackData::priority>()
        .Field<&SoundPlaybackData::reverbZoneMix>()
        .Field<&SoundPlaybackData::roloffMode>()
        .Field<&SoundPlaybackData::spatialBlend>()
        .Field<&SoundPlaybackData::spread>()
        .Field<&SoundPlaybackData::stereoPan>()
        .FormerlyKnownAs("Veltrane.Audio.Configuration.AudioAdditionalData");
}

void SoundData::Describe(TypeBuilder<SoundData>& type) {
    type.Field<&SoundData::key>()
        .Field<&SoundData::pathToAudioFile>()
        .Field<&SoundData::sequenceOfPlay>()
        .Field<&SoundData::soundPlaybackData>(FormerName{"additionalData"})
        .Field<&SoundData::soundSource>()
        .Field<&SoundData::tag>()
        .Field<&SoundData::type>()
        .FormerlyKnownAs("Veltrane.Audio.Configuration.AudioData");
}

void SoundGroupSoundsKeys::Describe(TypeBuilder<SoundGroupSoundsKeys>& type) {
    type.Field<&SoundGroupSoundsKeys::keys>(FormerName{"audioKeys"})
        .FormerlyKnownAs("Veltrane.Audio.Configuration.AudioGroupKeys");
}

void SoundGroupData::Describe(TypeBuilder<SoundGroupData>& type) {
    type.Field<&SoundGroupData::groupKey>()
        .Field<&SoundGroupData::overridePlaybackDataForSounds>(FormerName{"overrideAudioSettings"})
        .Field<&SoundGroupData::sequenceOfPlay>()
        .Field<&SoundGroupData::soundPlaybackData>(FormerName{"additionalData"})
        .Field<&SoundGroupData::soundsKeys>(FormerName{"audioGroupKeys"})
        .FormerlyKnownAs("Veltrane.Audio.Configuration.AudioGroupKeysData");
}

void AudioConfigNode::Describe(TypeBuilder<AudioConfigNode>& type) {
    type.Field<&AudioConfigNode::audio3DPoolSize>()
        .Field<&AudioConfigNode::audioSourcePoolSize>()
        .Field<&AudioConfigNode::defaultMasterVolume>()
        .Field<&AudioConfigNode::defaultSoundsTypesVolumes>(FormerName{"defaultAudioTypesVolumes"})
        .Field<&AudioConfigNode::disableDataServiceWarning>()
        .Field<&AudioConfigNode::maximumFadeStepInFrames>()
        .Field<&AudioConfigNode::masterVolumeConfigurationKey>()
        .Field<&AudioConfigNode::musicVolumeConfigurationKey>()
        .Field<&AudioConfigNode::predefinedSounds>()
        .Field<&AudioConfigNode::sfxVolumeConfigurationKey>()
        .Field<&AudioConfigNode::soundGroupsData>(FormerName{"audioGroupKeysData"})
        .Field<&AudioConfigNode::soundsData>(FormerName{"audioData"})
        .Field<&AudioConfigNode::voiceVolumeConfigurationKey>();
}

void AudioConfigNodeExtension::Describe(TypeBuilder<AudioConfigNodeExtension>& type) {
    type.Field<&AudioConfigNodeExtension::soundGroupsData>(FormerName{"audioGroupKeysData"})
        .Field<&AudioConfigNodeExtension::soundsData>(FormerName{"audioData"});
}

void AudioConfigNodeExtension::MergeTo(ConfigNode& node) const {
    auto& audio = dynamic_cast<AudioConfigNode&>(node);
    audio.soundsData.insert(audio.soundsData.end(), soundsData.begin(), soundsData.end());
    audio.soundGroupsData.insert(audio.soundGroupsData.end(), soundGroupsData.begin(), soundGroupsData.end());
}

void RegisterAudioConfigNode(TypeRegistry& types) {
    types.Add<SoundType>("Veltrane.Audio.SoundType");
    types.Add<SequenceOfPlay>("Veltrane.Audio.Configuration.SequenceOfPlay");
    types.Add<RolloffMode>("Veltrane.Audio.Configuration.RolloffMode");
    types.Add<SoundTypeVolume>("Veltrane.Audio.Configuration.SoundTypeVolume");
    types.Add<SoundPlaybackData>("Veltrane.Audio.Configuration.SoundPlaybackData");
    types.Add<SoundData>("Veltrane.Audio.Configuration.SoundData");
    types.Add<SoundGroupSoundsKeys>("Veltrane.Audio.Configuration.SoundGroupSoundsKeys");
    types.Add<SoundGroupData>("Veltrane.Audio.Configuration.SoundGroupData");
    types.Add<AudioConfigNode>("Veltrane.Audio.Configuration.AudioConfigNode");
    types.Add<AudioConfigNodeExtension>("Veltrane.Audio.Configuration.AudioConfigNodeExtension");
}

}  // namespace Veltrane::Audio::Configuration
