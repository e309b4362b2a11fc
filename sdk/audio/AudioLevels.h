#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Routine.h"
#include "sdk/audio/AudioConfigNode.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/json/SmartProperty.h"
#include "sdk/util/Semaphore.h"

namespace Veltrane::Audio {

class CoreAudioSource;

/// Base class of AudioService: volumes, mutes and their fades. It keeps a list of all sounds, to update their
/// volumes.
class AudioLevels : public IAudioService {
public:
    void SetMute(bool isMuted, float fadeTime = 0) override;
    void SetMute(bool isMuted, SoundType soundType, float fadeTime = 0) override;
    void SetMute(bool isMuted, std::string_view tag, float fadeTime = 0) override;
    void SetMuteTemporary(bool mute, float fadeTime = 0) override;
    bool IsMuted() const override { return masterMute->Value() || temporaryMuteSemaphore.IsLocked(); }
    bool IsMuted(SoundType soundType) const override { return Of(soundType).mute->Value(); }
    bool IsMuted(std::string_view tag) const override;

    void SetVolume(float volume) override;
    void SetVolume(float volume, SoundType soundType) override;
    void SetVolume(float volume, std::string_view tag) override;
    float GetVolume() const override { return masterVolume->Value(); }
    float GetVolume(SoundType soundType) const override { return Of(soundType).volume->Value(); }
    float GetVolume(std::string_view tag) const override;

    /// The factor by which the volume of each sound of this type is multiplied. It contains the
    /// type's volume, the master volume and their mutes, but not the fade of the type's mute: see
    /// AudioProperties::TypeFadeFactor().
    float LoudnessOf(SoundType soundType) const;

    void AddAudioSource(const std::shared_ptr<CoreAudioSource>& handle);
    void RemoveAudioSource(const CoreAudioSource& handle);

protected:
    /// Reads the saved volumes and mutes when the service starts. Throws ArgumentError if the configuration
    /// has no default volume for one of the types.
    void ReadLevels(const Configuration::AudioConfigNode& node);
    /// Call it when the service ends. Ends all fades and removes all sounds from the list.
    void ForgetLevels();

    using Sources = std::vector<std::shared_ptr<CoreAudioSource>>;
    template <class Visitor>
    void ForEachSource(Visitor visit) {
        for (auto& type : types) {
            for (auto& source : Sources(type.sources)) visit(*source);
        }
    }

private:
    using Number = std::shared_ptr<SmartProperty<float>>;
    using Flag = std::shared_ptr<SmartProperty<bool>>;

    struct TypeLevel {
        std::string volumeKey;  ///< key of `volume` in the save data
        Number volume = std::make_shared<SmartProperty<float>>(1.0f);
        Flag mute = std::make_shared<SmartProperty<bool>>();
        ScopedConnection muteChange;
        Sources sources;
    };

    /// A factor on volumes, 0 to 1, that a fade changes step by step.
    struct FadedLevel {
        std::function<float()> factor;         ///< returns the current value
        std::function<void(float)> setFactor;  ///< also updates the volumes of the sounds
        Flag mute = nullptr;                   ///< set after a fade-out; null for the temporary mute
        float endOfFadeOut = 0;                ///< a fade-out ends when the factor is this low
    };
    Routine StartFade(FadedLevel level, bool isMuted, float fadeTime);
    static Routine Fade(AudioLevels& levels, FadedLevel level, bool isMuted, float fadeTime);
    void FinishFades();

    /// Unknown types are treated as effects.
    static size_t IndexOf(SoundType type) {
        return type == SoundType::Music || type == SoundType::Voice ? size_t(type) : size_t(SoundType::Sfx);
    }
    TypeLevel& Of(SoundType type) { return types[IndexOf(type)]; }
    const TypeLevel& Of(SoundType type) const { return types[IndexOf(type)]; }

    void StoreVolume(Number& volume, const std::string& key, float value) const;
    void FindMute();
    void FindMute(SoundType type);

    void SetMuteFadeVolume(float value);
    void SetTemporaryMuteVolume(float value);
    void UpdateVolumes();
    void UpdateVolumes(SoundType type);
    template <class Visitor>
    void ForEachTagged(std::string_view tag, Visitor visit);

    std::array<TypeLevel, 3> types;
    std::string masterVolumeKey;
    Number masterVolume = std::make_shared<SmartProperty<float>>(1.0f);
    Flag masterMute = std::make_shared<SmartProperty<bool>>();
    ScopedConnection masterMuteChange;
    Routine muteFade;
    float muteFadeVolume = 1;

    Semaphore temporaryMuteSemaphore;
    Routine temporaryMuteIEnumerator;  ///< the fade of the temporary mute
    float temporaryMuteVolume = 1;

    bool isRunning = false;
    float longestFadeStep = 0;   ///< AudioConfigNode::maximumFadeStepInFrames, at least 1
    std::vector<Routine> fades;  ///< may contain fades that have ended
};

}  // namespace Veltrane::Audio
