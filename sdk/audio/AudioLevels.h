#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "platform/core/Routine.h"
#include "sdk/audio/AudioConfigNode.h"
#include "sdk/audio/IAudioService.h"
#include "sdk/json/SmartProperty.h"
#include "sdk/util/Semaphore.h"

namespace Veltrane::Audio {

class CoreAudioSource;

/// The half of the service that knows how loud everything is. It also keeps the sounds, so that changes reach
/// them.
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

    /// What all of a type's sounds are multiplied with, but for the type's own fade.
    float LoudnessOf(SoundType soundType) const;

    void AddAudioSource(const std::shared_ptr<CoreAudioSource>& handle);
    void RemoveAudioSource(const CoreAudioSource& handle);

protected:
    /// Throws ArgumentError when a type lacks one.
    void ReadLevels(const Configuration::AudioConfigNode& node);
    void ForgetLevels();  ///< and the sounds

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
        Number volume = std::make_shared<SmartProperty<float>>(1.0f);
        Flag mute = std::make_shared<SmartProperty<bool>>();
        ScopedConnection muteChange;
        Sources sources;
    };

    /// What a fade moves.
    struct FadedLevel {
        std::function<float()> factor;
        std::function<void(float)> setFactor;  ///< and lets it be heard
        Flag mute = nullptr;                   ///< some levels have none
        float silence = 0;                     ///< a fade-out is over there
    };
    Routine StartFade(FadedLevel level, bool isMuted, float fadeTime);
    static Routine Fade(AudioLevels& levels, FadedLevel level, bool isMuted, float fadeTime);
    void FinishFades();

    /// Others count as effects.
    static size_t IndexOf(SoundType type) {
        return type == SoundType::Music || type == SoundType::Voice ? size_t(type) : size_t(SoundType::Sfx);
    }
    TypeLevel& Of(SoundType type) { return types[IndexOf(type)]; }
    const TypeLevel& Of(SoundType type) const { return types[IndexOf(type)]; }

    void SetMuteFadeVolume(float value);
    void SetTemporaryMuteVolume(float value);
    void UpdateVolumes();
    void UpdateVolumes(SoundType type);
    template <class Visitor>
    void ForEachTagged(std::string_view tag, Visitor visit);

    std::array<TypeLevel, 3> types;
    Number masterVolume = std::make_shared<SmartProperty<float>>(1.0f);
    Flag masterMute = std::make_shared<SmartProperty<bool>>();
    ScopedConnection masterMuteChange;
    Routine muteFade;
    float muteFadeVolume = 1;

    Semaphore temporaryMuteSemaphore;
    Routine temporaryMuteIEnumerator;
    float temporaryMuteVolume = 1;

    bool isRunning = false;
    float longestFadeStep = 0;   ///< in frames
    std::vector<Routine> fades;  ///< those that run, and some that don't any more
};

}  // namespace Veltrane::Audio
