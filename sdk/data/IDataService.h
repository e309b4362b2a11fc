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

/// Save data. Each value is a property with a key, and belongs to one of the configured containers:
///
///     auto volume = Core::Data->GetProperty("musicVolume", 1.0f, Core::Data->DefaultLocalContainerKey());
///     volume->SetValue(0.5f);
///
/// A property can hold a number, a text (as a NullableString), a date and the like. Other types, such as
/// enumerations, lists and your own records, have to be registered before the SDK starts. A record needs a
/// Describe (see platform/core/TypeOf.h) and an operator==.
///
///     auto& types = platform::TypeRegistry::Instance();
///     types.Add<Season>("Game.Season");  // not needed if the values are lists
///     types.AddGeneric<SmartProperty<Season>, ISmartProperty>("Veltrane.SmartProperty",
///                                                             {&TypeOf<Season>()});
///
/// Later versions of the program must be able to read all stored values. If one value can't be read, its
/// whole container counts as damaged: all its properties have their default values, and it is no longer
/// saved. So never remove a registered class or a described field that stored data may contain:
///
/// - If you rename a class, add its old name to its Describe: `type.FormerlyKnownAs("Game.Season")`.
/// - If you rename a field, add its old name, too: `type.Field<&Harvest::weight>(FormerName{"size"})`.
/// - If you change the type of a property, write a converter (ISmartPropertyConverter) and add it to the
///   property's key in the configuration. Keep the old type registered.
///
/// The SavingMode of a container decides when it is saved automatically, by default when the application
/// pauses or quits. You can also save it by the methods below. Several saves may be joined into one, which is
/// written a little later. The methods named "Immediately" write before they return, if the storage allows
/// it.
///
/// Get your properties again after a restart of the SDK, which creates a new service, and after they were
/// cleared. The old ones are no longer saved.
///
/// Callbacks are optional and are called once. They can take a bool, which is true after a success, instead
/// of the result. Call all methods on the main thread.
class IDataService : public virtual IAsyncCoreService {
public:
    using Keys = std::vector<std::string>;
    using ProfileStateCallback = std::function<void(bool succeeded, const ProfileState& state)>;
    using ProfilesStatesCallback =
        std::function<void(bool succeeded, const std::vector<ProfileState>& states)>;

    static void Describe(TypeBuilder<IDataService>& type);

    // Getting, deleting and moving properties

    /// Raised when code creates a property, but not when a stored one is loaded. Passes the property's key.
    Signal<const std::string&> PropertyCreated;
    Signal<const std::string&> PropertyDeleted;

    /// Returns the property, or creates it with the default value. Without a container key, a new property
    /// belongs to the default container. Returns null if the key has a value of another type.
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
    /// A property that isn't saved. If the key already belongs to a saved property, returns that one.
    template <class T>
    std::shared_ptr<SmartProperty<T>> GetTemporaryProperty(std::string_view key, T defaultValue = T()) {
        return Registry().GetTemporaryProperty<T>(key, std::move(defaultValue));
    }
    OrderedMap<std::string, std::shared_ptr<ISmartProperty>> GetProperties(std::string_view containerKey) {
        return Registry().GetProperties(containerKey);
    }
    bool ContainsPropertyKey(std::string_view key) { return Registry().ContainsPropertyKey(key); }
    const Type* GetPropertyValueType(std::string_view key) { return Registry().GetPropertyValueType(key); }

    /// Deletes properties from memory and from storage. Deletes none if one of the keys doesn't exist. If a
    /// container can't be saved, its properties stay.
    virtual void DeletePropertiesAndSave(Keys keys, ResultCallback callback = {}) = 0;
    virtual void DeletePropertiesAndSaveImmediately(Keys keys, ResultCallback callback = {}) = 0;
    virtual void DeletePropertyAndSave(std::string_view key, ResultCallback callback = {}) = 0;
    virtual void DeletePropertyAndSaveImmediately(std::string_view key, ResultCallback callback = {}) = 0;
    /// Deletes the property from memory only. The stored value remains until its container is saved.
    void DeletePropertyWithoutSave(std::string_view key) { Registry().RemoveProperty(key); }
    void DeletePropertiesWithoutSave(const Keys& keys) {
        for (auto& key : keys) Registry().RemoveProperty(key);
    }
    /// Moves all properties of one container to another one, and saves the target container.
    virtual void MoveProperties(std::string_view sourceContainerKey, std::string_view targetContainerKey,
                                ResultCallback callback = {}) = 0;

    // Keys, states and initialization of containers

    virtual DataContainerEvents& ContainerEvents() = 0;
    virtual ContainerKey DefaultContainerKey() const = 0;
    virtual ContainerKey DefaultLocalContainerKey() const = 0;
    virtual ContainerKey DefaultCloudContainerKey() const = 0;  ///< empty if none is configured
    virtual ContainerKey InternalContainerKey() const = 0;      ///< the container for the service's own data

    virtual bool HasContainer(std::string_view containerKey) const = 0;
    virtual bool IsContainerInitialized(std::string_view containerKey) const = 0;
    virtual bool IsContainerInitializing(std::string_view containerKey) const = 0;
    /// False if the configured data provider isn't available, so that the device's storage is used instead.
    virtual bool IsContainerAvailable(std::string_view containerKey) const = 0;
    /// False if the stored data can't be read. Such a container is never saved, so that the data isn't lost.
    /// To use it again, clear it, then restart the SDK: call Core::Deinitialize(), and Core::Initialize() in
    /// its callback. Without the restart, a cleared container still can't be saved.
    virtual bool IsDataFormatCorrect(std::string_view containerKey) const = 0;
    /// Initializes a container whose `initializeAutomatically` is off in the configuration.
    virtual void InitializeDataContainer(std::string_view containerKey, KeyResultCallback callback = {}) = 0;
    virtual bool DeinitializeDataContainer(std::string_view containerKey) = 0;

    // Saving containers and properties

    virtual DataSaveEvents& SaveEvents() = 0;
    virtual void CanSave(std::string_view containerKey, KeyResultCallback callback) = 0;
    virtual void SaveAll(ResultCallback callback = {}) = 0;
    virtual void SaveAllImmediately(ResultCallback callback = {}) = 0;
    virtual void Save(std::string_view containerKey, KeyResultCallback callback = {}) = 0;
    virtual void SaveImmediately(std::string_view containerKey, KeyResultCallback callback = {}) = 0;
    virtual void SaveProperty(std::string_view propertyKey, KeyResultCallback callback = {}) = 0;
    virtual void SavePropertyImmediately(std::string_view propertyKey, KeyResultCallback callback = {}) = 0;

    // Clearing: deletes properties from memory and from storage, unless `allowClear` is off in the
    // configuration

    virtual void ClearAll(ResultCallback callback = {}) = 0;
    virtual void Clear(std::string_view containerKey, KeyResultCallback callback = {}) = 0;

    // Switching profiles, and checking and deleting their data

    virtual const std::vector<IProfile>& GetProfiles() const = 0;
    virtual Keys GetProfilesKeys() const = 0;
    virtual const IProfile* GetProfile(std::string_view profileKey) const = 0;
    virtual NullableString CurrentProfileKey() const = 0;  ///< null if the profile is no longer configured
    /// Saves everything and restarts the SDK with the other profile. Load the scene again after the restart,
    /// which destroys all windows. If `reinitializeCoreOnProfileSwitch` is off in the configuration, only
    /// stores the choice, which the next start will use.
    virtual void SwitchProfile(std::string_view profileKey) = 0;
    virtual void GetProfileState(std::string_view profileKey, ProfileStateCallback callback) = 0;
    virtual void GetProfileState(std::string_view profileKey, std::string_view containerKey,
                                 ProfileStateCallback callback) = 0;
    virtual void GetProfilesStates(ProfilesStatesCallback callback) = 0;
    virtual void ClearProfileData(std::string_view profileKey, ResultCallback callback = {}) = 0;
    virtual void ClearProfileData(std::string_view profileKey, std::string_view containerKey,
                                  KeyResultCallback callback = {}) = 0;

    // Conflicts between two copies of the data, for example on the device and in a cloud

    virtual DataConflictController& Conflicts() = 0;

    // Deprecated names

    // GCC would also warn of deprecated members that are used in this class, for example of PropertyRemoved
    // in the constructor and the destructor.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
    IDataService() = default;
    ~IDataService() override = default;

    [[deprecated(
        "PropertyRemoved is obsolete and will be removed in the future. User PropertyDeleted instead.")]]
    Signal<const std::string&> PropertyRemoved;  ///< raised just before PropertyDeleted

    [[deprecated(
        "RemoveProperty is obsolete and will be removed in the future. It is not working as intended. Try "
        "DeleteProperty instead.")]]
    bool RemoveProperty(std::string_view key) {
        return Registry().RemoveProperty(key);
    }
    [[deprecated(
        "DeleteProperty is obsolete and will be removed in the future. Use DeletePropertyAndSave instead.")]]
    void DeleteProperty(std::string_view key, ResultCallback callback = {}) {
        DeletePropertyAndSave(key, std::move(callback));
    }
    [[deprecated(
        "DeleteProperties is obsolete and will be removed in the future. Use DeletePropertiesAndSave "
        "instead.")]]
    void DeleteProperties(Keys keys, ResultCallback callback = {}) {
        DeletePropertiesAndSave(std::move(keys), std::move(callback));
    }
    [[deprecated(
        "This method will be removed in future releases. It was useless. Use GetPropertyValueType instead.")]]
    const Type* GetPropertyType(std::string_view key) {
        return Registry().GetPropertyType(key);
    }
    /// Calls don't compile: the error message names the replacement.
    template <class T>
    void SetPropertyValue(std::string_view, const T&, std::string_view) {
        static_assert(!sizeof(T),
                      "This method will be removed in future releases. Use Core.Data.GetProperty() to get "
                      "property object and work on that object's .Value property instead.");
    }
    [[deprecated(
        "Concept of persistence is being removed from Core.Data. Use IsContainerAvailable instead.")]]
    bool IsPersistanceSupported(std::string_view container) const {
        return IsContainerAvailable(container);
    }
    /// Clears all containers, then restarts the SDK, even if clearing failed. The callback comes after the
    /// restart. Load the scene again there: the restart destroys all windows.
    [[deprecated(
        "'ClearAllAndReinitialize' is obsolete. Use ClearAll instead and reinitialize core manually as "
        "needed.")]]
    virtual void ClearAllAndReinitialize(ResultCallback callback = {}) = 0;
    [[deprecated(
        "'ClearAndReinitialize' is obsolete. Use Clear instead and reinitialize core manually as needed.")]]
    virtual void ClearAndReinitialize(std::string_view containerKey, KeyResultCallback callback = {}) = 0;
    // Despite their names, these functions don't quit the application, but restart the SDK.
    [[deprecated(
        "'ClearAllAndQuit' is obsolete and should not be used. Quitting application does not work. Use "
        "ClearAllAndReinitialize instead.")]]
    void ClearAllAndQuit() {
        ClearAllAndReinitialize();
    }
    [[deprecated(
        "'ClearAllQuit' is obsolete and should not be used. Quitting application does not work. Use "
        "ClearAndReinitialize instead.")]]
    void ClearAndQuit(std::string_view key) {
        ClearAndReinitialize(key);
    }
#pragma GCC diagnostic pop

protected:
    virtual Properties& Registry() = 0;
};

}  // namespace Veltrane::Data

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Data::IDataService> Data;
}
