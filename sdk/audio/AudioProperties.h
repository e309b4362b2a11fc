#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "platform/core/Routine.h"
#include "sdk/audio/SoundType.h"
#include "sdk/json/SmartProperty.h"

namespace Veltrane::Audio {

/// Volumes, mutes and fades as properties, which are found by key. Persistent properties are in the save
/// data. If there is no data service, each call returns a new property that isn't saved. Temporary properties
/// are kept here until the process ends. The default value is used only if the property doesn't exist yet.
class AudioProperties {
public:
    static std::shared_ptr<SmartProperty<float>> GetPersistentFloatProperty(std::string_view key,
                                                                            float defaultValue);
    static std::shared_ptr<SmartProperty<int32_t>> GetPersistentIntProperty(std::string_view key,
                                                                            int32_t defaultValue);
    static std::shared_ptr<SmartProperty<bool>> GetPersistentBoolProperty(std::string_view key,
                                                                          bool defaultValue);
    static std::shared_ptr<SmartProperty<float>> GetTemporaryFloatProperty(std::string_view key,
                                                                           float defaultValue);
    static std::shared_ptr<SmartProperty<Routine>> GetTemporaryIEnumeratorProperty(std::string_view key,
                                                                                   Routine defaultValue = {});

    // The properties of a tag or a type of sounds
    static std::shared_ptr<SmartProperty<bool>> TagMute(std::string_view tag);
    static std::shared_ptr<SmartProperty<float>> TagVolume(std::string_view tag);
    static std::shared_ptr<SmartProperty<float>> TagFadeFactor(std::string_view tag, float defaultValue = 1);
    static std::shared_ptr<SmartProperty<Routine>> TagFade(std::string_view tag);
    static std::shared_ptr<SmartProperty<float>> TypeFadeFactor(SoundType type, float defaultValue = 1);
    static std::shared_ptr<SmartProperty<Routine>> TypeFade(SoundType type);
    /// The type's name in property keys; "Sfx" for unknown types.
    static std::string_view NameOf(SoundType type);

    /// Sets all fade factors to 1. Call it when the service ends: a factor that stayed at 0 would silence
    /// sounds after a restart of the SDK, even if they are no longer muted. Muted sounds stay silent, because
    /// their mute flags are saved.
    static void ForgetFadeFactors();
    static void Reset();  ///< removes all temporary properties; for tests

private:
    template <class T>
    using Temporary = std::unordered_map<std::string, std::shared_ptr<SmartProperty<T>>>;
    static inline Temporary<float> floatTemporaryProperties;
    static inline Temporary<Routine> iEnumeratorTemporaryProperties;
};

}  // namespace Veltrane::Audio
