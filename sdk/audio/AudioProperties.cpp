#include "sdk/audio/AudioProperties.h"

#include "sdk/core/Core.h"
#include "sdk/data/IDataService.h"
#include "sdk/log/Log.h"

namespace Veltrane::Audio {
namespace {

template <class T>
std::shared_ptr<SmartProperty<T>> Logged(std::string_view kind, std::string_view key,
                                         std::shared_ptr<SmartProperty<T>> property) {
    Log::Info([&] {
        return Format("Audio Properties got {0} property with a key: '{1}' and a value: '{2}'.", kind, key,
                      property->ToString());
    });
    return property;
}

template <class T>
std::shared_ptr<SmartProperty<T>> GetPersistent(std::string_view kind, std::string_view key, T defaultValue) {
    std::shared_ptr<SmartProperty<T>> property;
    if (auto data = Core::GetService<Data::IDataService>()) {
        property = data->GetProperty<T>(key, defaultValue, data->DefaultLocalContainerKey());
    }
    // There is no data service, or its property with this key has another type.
    if (!property) property = std::make_shared<SmartProperty<T>>(defaultValue);
    return Logged(kind, key, property);
}

template <class T, class Properties>
std::shared_ptr<SmartProperty<T>> GetTemporary(std::string_view kind, Properties& properties,
                                               std::string_view key, T defaultValue) {
    auto& property = properties[std::string(key)];
    if (!property) property = std::make_shared<SmartProperty<T>>(defaultValue);
    return Logged(kind, key, property);
}

}  // namespace

std::shared_ptr<SmartProperty<float>> AudioProperties::GetPersistentFloatProperty(std::string_view key,
                                                                                  float defaultValue) {
    return GetPersistent("persistent float", key, defaultValue);
}

std::shared_ptr<SmartProperty<int32_t>> AudioProperties::GetPersistentIntProperty(std::string_view key,
                                                                                  int32_t defaultValue) {
    return GetPersistent("persistent int", key, defaultValue);
}

std::shared_ptr<SmartProperty<bool>> AudioProperties::GetPersistentBoolProperty(std::string_view key,
                                                                                bool defaultValue) {
    return GetPersistent("persistent bool", key, defaultValue);
}

std::shared_ptr<SmartProperty<float>> AudioProperties::GetTemporaryFloatProperty(std::string_view key,
                                                                                 float defaultValue) {
    return GetTemporary("temporary float", floatTemporaryProperties, key, defaultValue);
}

std::shared_ptr<SmartProperty<Routine>> AudioProperties::GetTemporaryIEnumeratorProperty(
    std::string_view key, Routine defaultValue) {
    return GetTemporary("temporary iEnumerator", iEnumeratorTemporaryProperties, key, defaultValue);
}

std::shared_ptr<SmartProperty<bool>> AudioProperties::TagMute(std::string_view tag) {
    return GetPersistentBoolProperty(Format("AudioTagProperty_{0}_Mute", tag), false);
}

std::shared_ptr<SmartProperty<float>> AudioProperties::TagVolume(std::string_view tag) {
    return GetPersistentFloatProperty(Format("AudioTagProperty_{0}_Volume", tag), 1);
}

std::shared_ptr<SmartProperty<float>> AudioProperties::TagFadeFactor(std::string_view tag,
                                                                     float defaultValue) {
    return GetTemporaryFloatProperty(Format("AudioMutedFadeTagProperty_{0}_Volume", tag), defaultValue);
}

std::shared_ptr<SmartProperty<Routine>> AudioProperties::TagFade(std::string_view tag) {
    return GetTemporaryIEnumeratorProperty(Format("AudioMutedFadeTagEnumerator_{0}", tag));
}

std::shared_ptr<SmartProperty<float>> AudioProperties::TypeFadeFactor(SoundType type, float defaultValue) {
    return GetTemporaryFloatProperty(Format("AudioMutedFadeTypeProperty_{0}_Volume", NameOf(type)),
                                     defaultValue);
}

std::shared_ptr<SmartProperty<Routine>> AudioProperties::TypeFade(SoundType type) {
    return GetTemporaryIEnumeratorProperty(Format("AudioMutedTypeFadeEnumerator_{0}", NameOf(type)));
}

std::string_view AudioProperties::NameOf(SoundType type) {
    return type == SoundType::Music ? "Music" : type == SoundType::Voice ? "Voice" : "Sfx";
}

void AudioProperties::ForgetFadeFactors() {
    for (auto& [key, factor] : floatTemporaryProperties) factor->SetValue(1);
}

void AudioProperties::Reset() {
    floatTemporaryProperties.clear();
    iEnumeratorTemporaryProperties.clear();
}

}  // namespace Veltrane::Audio
