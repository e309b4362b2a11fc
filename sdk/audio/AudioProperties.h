#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "platform/core/Routine.h"
#include "sdk/audio/SoundType.h"
#include "sdk/json/SmartProperty.h"

namespace Veltrane::Audio {

/// Where the module's volumes, mutes and fades are kept: saved ones in the save data, the others here, shared
/// by key until the process ends. Without save data nothing is saved or shared. A default counts only for a
/// key's first request.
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

    // By what they belong to
    static std::shared_ptr<SmartProperty<bool>> TagMute(std::string_view tag);
    static std::shared_ptr<SmartProperty<float>> TagVolume(std::string_view tag);
    static std::shared_ptr<SmartProperty<float>> TagFadeFactor(std::string_view tag, float defaultValue = 1);
    static std::shared_ptr<SmartProperty<Routine>> TagFade(std::string_view tag);
    static std::shared_ptr<SmartProperty<float>> TypeFadeFactor(SoundType type, float defaultValue = 1);
    static std::shared_ptr<SmartProperty<Routine>> TypeFade(SoundType type);
    static std::string_view NameOf(SoundType type);  ///< as the keys spell it; others count as effects

    /// To 1: what is muted is silent by its flag, and the next start may read other flags.
    static void ForgetFadeFactors();
    static void Reset();  ///< as if the process had just begun: for tests

private:
    template <class T>
    using Temporary = std::unordered_map<std::string, std::shared_ptr<SmartProperty<T>>>;
    static inline Temporary<float> floatTemporaryProperties;
    static inline Temporary<Routine> iEnumeratorTemporaryProperties;
};

}  // namespace Veltrane::Audio
