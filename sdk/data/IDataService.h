#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"
#include "sdk/data/ContainerKey.h"
#include "sdk/data/DataConflictController.h"
#include "sdk/data/DataOperationResult.h"
#include "sdk/data/DataSaveController.h"
#include "sdk/data/Profiles.h"
#include "sdk/data/Properties.h"

namespace Veltrane::Data {

/// Values that outlive the program, each under a key in one of the configured containers:
///
///     auto volume = Core::Data->GetProperty("musicVolume", 1.0f, Core::Data->DefaultLocalContainerKey());
///     volume->SetValue(0.5f);
///
/// Numbers, texts, dates and the like are known. What else a property is to hold, an enumeration, a list or
/// an own record, is registered before the SDK starts. A record has a Describe (see platform/core/TypeOf.h)
/// and can be compared by ==.
///
///     auto& types = platform::TypeRegistry::Instance();
///     types.Add<Season>("Game.Season");  // not for a list
///     types.AddGeneric<SmartProperty<Season>, ISmartProperty>("Veltrane.SmartProperty",
///                                                             {&TypeOf<Season>()});
///
/// Later versions of the program must still be able to read what is stored. If they can't read one value, its
/// whole container counts as damaged: all properties in it have their default values, and it is never written
/// again. So never remove a registered class or a described field that saves may hold:
///
/// - A class with a new name tells its old one: `type.FormerlyKnownAs("Game.Season")` in its Describe.
/// - A field with a new name does so, too: `type.Field<&Harvest::weight>(FormerName{"size"})`.
/// - A property that is to hold something else gets a converter (ISmartPropertyConverter), which the
///   configuration lists with the property's key. The old class stays registered for it.
///
/// They are saved when the application pauses or quits, and when somebody asks for it. Saves asked for at
/// once may be joined; the immediate forms have written before they return. Texts are a NullableString. Each
/// callback comes once and may be absent; one that takes a bool instead of the result hears whether it
/// succeeded. Main thread only.
class IDataService : public virtual IAsyncCoreService {
public:
    using Keys = std::vector<std::string>;
    using ProfileStateCallback = std::function<void(bool succeeded, const ProfileState& state)>;
    using ProfilesStatesCallback =
        std::function<void(bool succeeded, const std::vector<ProfileState>& states)>;

    static void Describe(TypeBuilder<IDataService>& type);

    // Properties

    Signal<const std::string&> PropertyCreated;  ///< on request; with its key
    Signal<const std::string&> PropertyDeleted;

    /// The property, made with the default value when it is new; in the default container unless another is
    /// named. None when the key has a value of another type.
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetProperty(std::string_view key, T defaultValue = T()) {
        return Registry().GetProperty<T>(key, std::move(defaultValue), DefaultContainerKey());
    }
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetProperty(std::string_view key, const ContainerKey& container) {
        return Registry().GetProperty<T>(key, T(), container);
    }
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetProperty(std::string_view key, T defaultValue,
                                                  const ContainerKey& container,
                                                  std::string_view tag = Properties::DefaultPropertyTag) {
        return Registry().GetProperty<T>(key, std::move(defaultValue), container, tag);
    }
    std::shared_ptr<ISmartProperty> GetProperty(std::string_view key, const Type& propertyType,
                                                const Value& defaultValue, const ContainerKey& container,
                                                std::string_view tag = Properties::DefaultPropertyTag) {
        return Registry().GetProperty(key, propertyType, defaultValue, container, tag);
    }
    /// One that is never saved.
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetTemporaryProperty(std::string_view key, T defaultValue = T()) {
        return Registry().GetTemporaryProperty<T>(key, std::move(defaultValue));
    }
    OrderedMap<std::string, std::shared_ptr<ISmartProperty>> GetProperties(std::string_view containerKey) {
        return Registry().GetProperties(containerKey);
    }
    bool ContainsPropertyKey(std::string_view key) { return Registry().ContainsPropertyKey(key); }
    const Type* GetPropertyValueType(std::string_view key) { return Registry().GetPropertyValueType(key); }

    /// All of them or none. They stay in memory when the save fails.
    virtual void DeletePropertiesAndSave(Keys keys, ResultCallback callback = {}) = 0;
    virtual void DeletePropertiesAndSaveImmediately(Keys keys, ResultCallback callback = {}) = 0;
    virtual void DeletePropertyAndSave(std::string_view key, ResultCallback callback = {}) = 0;
    virtual void DeletePropertyAndSaveImmediately(std::string_view key, ResultCallback callback = {}) = 0;
    /// From memory; what is stored stays until the container is next saved.
    void DeletePropertyWithoutSave(std::string_view key) { Registry().RemoveProperty(key); }
    void DeletePropertiesWithoutSave(const Keys& keys) {
        for (auto& key : keys) Registry().RemoveProperty(key);
    }
    /// Everything in one container goes to another, which is saved.
    virtual void MoveProperties(std::string_view sourceContainerKey, std::string_view targetContainerKey,
                                ResultCallback callback = {}) = 0;

    // Containers

    virtual DataContainerEvents& ContainerEvents() = 0;
    virtual ContainerKey DefaultContainerKey() const = 0;
    virtual ContainerKey DefaultLocalContainerKey() const = 0;
    virtual ContainerKey DefaultCloudContainerKey() const = 0;  ///< empty when there is none
    virtual ContainerKey InternalContainerKey() const = 0;      ///< what the service itself keeps

    virtual bool HasContainer(std::string_view containerKey) const = 0;
    virtual bool IsContainerInitialized(std::string_view containerKey) const = 0;
    virtual bool IsContainerInitializing(std::string_view containerKey) const = 0;
    /// False when another kind of container had to take its place.
    virtual bool IsContainerAvailable(std::string_view containerKey) const = 0;
    /// False when what it stores can't be read. Such a container is never written.
    virtual bool IsDataFormatCorrect(std::string_view containerKey) const = 0;
    /// For one that doesn't start by itself.
    virtual void InitializeDataContainer(std::string_view containerKey, KeyResultCallback callback = {}) = 0;
    virtual bool DeinitializeDataContainer(std::string_view containerKey) = 0;

    // Saving

    virtual DataSaveEvents& SaveEvents() = 0;
    virtual void CanSave(std::string_view containerKey, KeyResultCallback callback) = 0;
    virtual void SaveAll(ResultCallback callback = {}) = 0;
    virtual void SaveAllImmediately(ResultCallback callback = {}) = 0;
    virtual void Save(std::string_view containerKey, KeyResultCallback callback = {}) = 0;
    virtual void SaveImmediately(std::string_view containerKey, KeyResultCallback callback = {}) = 0;
    virtual void SaveProperty(std::string_view propertyKey, KeyResultCallback callback = {}) = 0;
    virtual void SavePropertyImmediately(std::string_view propertyKey, KeyResultCallback callback = {}) = 0;

    // Clearing: in memory and in storage, unless the configuration forbids it

    virtual void ClearAll(ResultCallback callback = {}) = 0;
    virtual void Clear(std::string_view containerKey, KeyResultCallback callback = {}) = 0;
    /// Then the SDK starts anew, whether anything was cleared or not.
    virtual void ClearAllAndReinitialize(ResultCallback callback = {}) = 0;
    virtual void ClearAndReinitialize(std::string_view containerKey, KeyResultCallback callback = {}) = 0;

    // Profiles

    virtual const std::vector<IProfile>& GetProfiles() const = 0;
    virtual Keys GetProfilesKeys() const = 0;
    virtual const IProfile* GetProfile(std::string_view profileKey) const = 0;
    virtual NullableString CurrentProfileKey() const = 0;  ///< none when the stored one is not configured
    /// Saves everything first. Then the SDK starts anew, unless the configuration leaves that to others.
    virtual void SwitchProfile(std::string_view profileKey) = 0;
    virtual void GetProfileState(std::string_view profileKey, ProfileStateCallback callback) = 0;
    virtual void GetProfileState(std::string_view profileKey, std::string_view containerKey,
                                 ProfileStateCallback callback) = 0;
    virtual void GetProfilesStates(ProfilesStatesCallback callback) = 0;
    virtual void ClearProfileData(std::string_view profileKey, ResultCallback callback = {}) = 0;
    virtual void ClearProfileData(std::string_view profileKey, std::string_view containerKey,
                                  KeyResultCallback callback = {}) = 0;

    // For providers that keep a second copy

    virtual DataConflictController& Conflicts() = 0;

    // Older names

    Signal<const std::string&> PropertyRemoved;  ///< just before PropertyDeleted

    [[deprecated("Use DeletePropertyWithoutSave instead.")]] bool RemoveProperty(std::string_view key) {
        return Registry().RemoveProperty(key);
    }
    [[deprecated("Use DeletePropertyAndSave instead.")]] void DeleteProperty(std::string_view key,
                                                                             ResultCallback callback = {}) {
        DeletePropertyAndSave(key, std::move(callback));
    }
    [[deprecated("Use DeletePropertiesAndSave instead.")]] void DeleteProperties(
        Keys keys, ResultCallback callback = {}) {
        DeletePropertiesAndSave(std::move(keys), std::move(callback));
    }
    [[deprecated("Use GetPropertyValueType instead.")]] const Type* GetPropertyType(std::string_view key) {
        return Registry().GetPropertyType(key);
    }
    [[deprecated("Use IsContainerAvailable instead.")]] bool IsPersistanceSupported(
        std::string_view container) const {
        return IsContainerAvailable(container);
    }
    // Neither quits
    [[deprecated("Use ClearAllAndReinitialize instead.")]] void ClearAllAndQuit() {
        ClearAllAndReinitialize();
    }
    [[deprecated("Use ClearAndReinitialize instead.")]] void ClearAndQuit(std::string_view key) {
        ClearAndReinitialize(key);
    }

protected:
    virtual Properties& Registry() = 0;
};

}  // namespace Veltrane::Data

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Data::IDataService> Data;
}
