#include "sdk/audio/AudioLevels.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "sdk/audio/AudioProperties.h"
#include "sdk/audio/CoreAudioSource.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"

// Sounds can be muted on four levels. Each level has a factor on the volume, which a fade changes from 1 to 0
// and back. When a fade-out ends, it sets the level's saved mute flag:
//
//     level       mute flag                       factor                          a fade-out ends at
//     all sounds  masterMute, saved               muteFadeVolume                  0
//     type        TypeLevel::mute, saved          TypeFadeFactor()                0.05
//     tag         TagMute(), saved                TagFadeFactor(); the fade also  0.05
//                                                 sets the sounds' own volumes
//     temporary   temporaryMuteSemaphore (count)  temporaryMuteVolume             0

namespace Veltrane::Audio {
namespace {

constexpr std::string_view ListenerError = "Error in who heard of a mute: ";

float Clamped(float volume) { return std::clamp(volume, 0.0f, 1.0f); }

void StopFade(Routine& fade) {
    if (!fade) return;
    if (auto host = Core::GetService<Host::IBehaviourHostService>()) host->StopRoutine(fade);
    fade = {};
}

/// Gets a mute flag from the save data. If it is a new property, replaces `flag` and connects `changed` to
/// it.
void FindFlag(std::shared_ptr<SmartProperty<bool>>& flag, std::string_view key, ScopedConnection& change,
              Action<bool> changed) {
    auto found = AudioProperties::GetPersistentBoolProperty(key, flag->Value());
    if (found == flag) return;
    flag = std::move(found);
    change = flag->ValueChanged().Add(std::move(changed));
}

/// Stops the fade that the property holds. Returns the property, to store the next fade in it.
std::shared_ptr<SmartProperty<Routine>> Stopped(std::shared_ptr<SmartProperty<Routine>> fade) {
    auto running = fade->Value();
    StopFade(running);
    return fade;
}

}  // namespace

// Start and end of the service

void AudioLevels::ReadLevels(const Configuration::AudioConfigNode& node) {
    const std::string* volumeKeys[] = {&node.sfxVolumeConfigurationKey, &node.musicVolumeConfigurationKey,
                                       &node.voiceVolumeConfigurationKey};
    masterVolumeKey = node.masterVolumeConfigurationKey;
    masterVolume = AudioProperties::GetPersistentFloatProperty(masterVolumeKey, node.defaultMasterVolume);
    FindMute();
    for (size_t i = 0; i < types.size(); ++i) {
        auto type = static_cast<SoundType>(i);
        auto& byDefault = node.defaultSoundsTypesVolumes;
        auto volume = std::ranges::find(byDefault, type, &Configuration::SoundTypeVolume::type);
        if (volume == byDefault.end())
            throw ArgumentError(Format("There is no default volume for sounds of the type {0}.",
                                       AudioProperties::NameOf(type)));
        types[i].volumeKey = *volumeKeys[i];
        types[i].volume = AudioProperties::GetPersistentFloatProperty(*volumeKeys[i], volume->volume);
        FindMute(type);
    }
    longestFadeStep = float(std::max(node.maximumFadeStepInFrames, 1));
    isRunning = true;
}

void AudioLevels::ForgetLevels() {
    isRunning = false;
    masterMuteChange.Disconnect();
    for (auto& type : types) {
        type.muteChange.Disconnect();
        type.sources.clear();
    }
    FinishFades();
    AudioProperties::ForgetFadeFactors();
    for (auto& type : types) type = {};
    MutedAudioWithTag.Clear();
    MutedAudioType.Clear();
    MutedAllAudio.Clear();
}

// Saved volumes and mute flags. Each is requested again before it is changed, because clearing the save data
// removes these properties, and a removed property isn't saved.

void AudioLevels::StoreVolume(Number& volume, const std::string& key, float value) const {
    if (isRunning) volume = AudioProperties::GetPersistentFloatProperty(key, volume->Value());
    volume->SetValue(Clamped(value));
}

void AudioLevels::FindMute() {
    FindFlag(masterMute, "AudioCoreMute", masterMuteChange, [this](bool isMuted) {
        UpdateVolumes();
        MutedAllAudio.RaiseLogged(ListenerError, isMuted);
    });
}

void AudioLevels::FindMute(SoundType type) {
    auto key = Format("AudioCore{0}Mute", AudioProperties::NameOf(type));
    FindFlag(Of(type).mute, key, Of(type).muteChange, [this, type](bool isMuted) {
        UpdateVolumes(type);
        MutedAudioType.RaiseLogged(ListenerError, type, isMuted);
    });
}

// The list of all sounds

void AudioLevels::AddAudioSource(const std::shared_ptr<CoreAudioSource>& handle) {
    Of(handle->Type()).sources.push_back(handle);
}

void AudioLevels::RemoveAudioSource(const CoreAudioSource& handle) {
    std::erase_if(Of(handle.Type()).sources, [&](auto& source) { return source.get() == &handle; });
}

float AudioLevels::LoudnessOf(SoundType soundType) const {
    auto& type = Of(soundType);
    auto isSilent = masterMute->Value() || type.mute->Value() ||
                    (temporaryMuteSemaphore.IsLocked() && temporaryMuteVolume <= 0);
    return isSilent ? 0 : type.volume->Value() * masterVolume->Value() * muteFadeVolume * temporaryMuteVolume;
}

void AudioLevels::UpdateVolumes() {
    ForEachSource([](CoreAudioSource& source) { source.UpdateVolume(); });
}

void AudioLevels::UpdateVolumes(SoundType type) {
    for (auto& source : Of(type).sources) source->UpdateVolume();
}

template <class Visitor>
void AudioLevels::ForEachTagged(std::string_view tag, Visitor visit) {
    ForEachSource([&](CoreAudioSource& source) {
        if (source.Tag() == tag) visit(source);
    });
}

// Volumes

void AudioLevels::SetVolume(float volume) {
    StoreVolume(masterVolume, masterVolumeKey, volume);
    UpdateVolumes();
}

void AudioLevels::SetVolume(float volume, SoundType soundType) {
    StoreVolume(Of(soundType).volume, Of(soundType).volumeKey, volume);
    UpdateVolumes(soundType);
}

void AudioLevels::SetVolume(float volume, std::string_view tag) {
    AudioProperties::TagVolume(tag)->SetValue(Clamped(volume));
    ForEachTagged(tag, [&](CoreAudioSource& source) {
        source.ReadTag();
        source.SetVolume(volume);
    });
}

float AudioLevels::GetVolume(std::string_view tag) const { return AudioProperties::TagVolume(tag)->Value(); }

void AudioLevels::SetMuteFadeVolume(float value) {
    muteFadeVolume = value;
    UpdateVolumes();
}

void AudioLevels::SetTemporaryMuteVolume(float value) {
    temporaryMuteVolume = value;
    UpdateVolumes();
}

// Mutes

bool AudioLevels::IsMuted(std::string_view tag) const { return AudioProperties::TagMute(tag)->Value(); }

void AudioLevels::SetMute(bool isMuted, float fadeTime) {
    StopFade(muteFade);
    if (isRunning) FindMute();
    if (fadeTime > 0) {
        muteFade = StartFade({[this] { return muteFadeVolume; },
                              [this](float value) { SetMuteFadeVolume(value); }, masterMute},
                             isMuted, fadeTime);
        return;
    }
    SetMuteFadeVolume(isMuted ? 0 : 1);
    masterMute->SetValue(isMuted);  // last, because a listener may change the mute again
}

void AudioLevels::SetMute(bool isMuted, SoundType soundType, float fadeTime) {
    soundType = static_cast<SoundType>(IndexOf(soundType));
    if (isRunning) FindMute(soundType);
    auto fade = Stopped(AudioProperties::TypeFade(soundType));
    auto factor = AudioProperties::TypeFadeFactor(soundType, isMuted ? 1 : 0);
    auto setFactor = [this, factor, soundType](float value) {
        factor->SetValue(value);
        UpdateVolumes(soundType);
    };
    auto flag = Of(soundType).mute;
    if (fadeTime > 0) {
        fade->SetValue(
            StartFade({[factor] { return factor->Value(); }, setFactor, flag, 0.05f}, isMuted, fadeTime));
        return;
    }
    setFactor(isMuted ? 0 : 1);
    flag->SetValue(isMuted);
}

void AudioLevels::SetMute(bool isMuted, std::string_view tag, float fadeTime) {
    auto fade = Stopped(AudioProperties::TagFade(tag));
    auto flag = AudioProperties::TagMute(tag);
    auto factor = AudioProperties::TagFadeFactor(tag, isMuted ? 1 : 0);
    ForEachTagged(tag, [](CoreAudioSource& source) { source.ReadTag(); });
    if (fadeTime > 0) {
        auto setFactor = [this, factor, tag = std::string(tag)](float value) {
            factor->SetValue(value);
            ForEachTagged(tag, [&](CoreAudioSource& source) { source.SetVolumeByTagFade(value); });
        };
        fade->SetValue(
            StartFade({[factor] { return factor->Value(); }, setFactor, flag, 0.05f}, isMuted, fadeTime));
        return;
    }
    flag->SetValue(isMuted);
    factor->SetValue(isMuted ? 0 : 1);
    ForEachTagged(tag, [&](CoreAudioSource& source) {
        // An earlier fade-out of the tag also lowered the sound's own volume: restore it.
        if (!isMuted && source.IsVolumeOfTagFade()) source.SetVolume(1);
        source.UpdateVolume();
    });
    MutedAudioWithTag.RaiseLogged(ListenerError, std::string(tag), isMuted);
}

/// Calls are counted: only the first call with true mutes, and only the last call with false ends the mute.
void AudioLevels::SetMuteTemporary(bool mute, float fadeTime) {
    auto wasMuted = temporaryMuteSemaphore.IsLocked();
    if (mute) {
        temporaryMuteSemaphore.Raise();
    } else if (wasMuted) {
        temporaryMuteSemaphore.Release();
    }
    if (temporaryMuteSemaphore.IsLocked() == wasMuted) return;
    StopFade(temporaryMuteIEnumerator);
    if (fadeTime > 0) {
        temporaryMuteIEnumerator = StartFade(
            {[this] { return temporaryMuteVolume; }, [this](float value) { SetTemporaryMuteVolume(value); }},
            mute, fadeTime);
    } else {
        SetTemporaryMuteVolume(mute ? 0 : 1);
    }
}

// Fades

Routine AudioLevels::StartFade(FadedLevel level, bool isMuted, float fadeTime) {
    auto fade = Fade(*this, std::move(level), isMuted, fadeTime);
    std::erase_if(fades, [](auto& other) { return !other.IsRunning(); });
    fades.push_back(fade);
    if (auto host = Core::GetService<Host::IBehaviourHostService>()) host->StartRoutine(fade);
    return fade;
}

/// Ends all fades when the service ends, so that their mute flags are saved. Restarts the routine of each
/// fade, which makes it continue at once. The routine then sees that `isRunning` is false and sets its final
/// values.
void AudioLevels::FinishFades() {
    auto host = Core::GetService<Host::IBehaviourHostService>();
    for (auto& fade : std::exchange(fades, {})) {
        if (!host || !fade.IsRunning()) continue;
        host->StopRoutine(fade);
        host->StartRoutine(fade);
    }
}

/// Fades out if `isMuted` is true, otherwise in. A fade-out always takes `fadeTime` seconds; a fade-in takes
/// less if the factor isn't 0 when it starts.
Routine AudioLevels::Fade(AudioLevels& levels, FadedLevel level, bool isMuted, float fadeTime) {
    constexpr float UsualFrameRate = 60;
    auto& clock = Clock::Current();
    if (!isMuted && level.mute) {
        // The mute flag is saved, but the factor isn't: after a restart it is 1 although the level is muted.
        if (level.mute->Value()) level.setFactor(0);
        level.mute->SetValue(false);
    }
    auto way = isMuted ? -level.factor() : 1;
    while (levels.isRunning) {
        auto rate = clock.TargetFrameRate() > 0 ? float(clock.TargetFrameRate()) : UsualFrameRate;
        auto step = std::min(clock.UnscaledDelta(), levels.longestFadeStep / rate);
        auto factor = Clamped(level.factor() + way * step / fadeTime);
        if (isMuted ? factor <= level.endOfFadeOut : factor >= 1) break;
        level.setFactor(factor);
        co_yield NextFrame();
    }
    level.setFactor(isMuted ? 0 : 1);
    if (isMuted && level.mute) level.mute->SetValue(true);
}

}  // namespace Veltrane::Audio
