#pragma once

#include "sdk/data/AutomaticSaveController.h"
#include "sdk/data/IDataService.h"

namespace Veltrane::Data {

/// The implementation of IDataService. If the same object is stopped and started again, its existing
/// properties take the newly loaded values.
class DataService : public AsyncCoreService, public IDataService {
public:
    static constexpr std::string_view CurrentProfileIdentifierPropertyKey = "dataServiceCurrentProfileId";
    static void Describe(TypeBuilder<DataService>& type);

    void DeletePropertiesAndSave(Keys keys, ResultCallback callback) override;
    void DeletePropertiesAndSaveImmediately(Keys keys, ResultCallback callback) override;
    void DeletePropertyAndSave(std::string_view key, ResultCallback callback) override;
    void DeletePropertyAndSaveImmediately(std::string_view key, ResultCallback callback) override;
    void MoveProperties(std::string_view source, std::string_view target, ResultCallback callback) override;

    DataContainerEvents& ContainerEvents() override { return controllers->Events(); }
    ContainerKey DefaultContainerKey() const override;
    ContainerKey DefaultLocalContainerKey() const override;
    ContainerKey DefaultCloudContainerKey() const override;
    ContainerKey InternalContainerKey() const override;
    bool HasContainer(std::string_view containerKey) const override;
    bool IsContainerInitialized(std::string_view containerKey) const override;
    bool IsContainerInitializing(std::string_view containerKey) const override;
    bool IsContainerAvailable(std::string_view containerKey) const override;
    bool IsDataFormatCorrect(std::string_view containerKey) const override;
    void InitializeDataContainer(std::string_view containerKey, KeyResultCallback callback) override;
    bool DeinitializeDataContainer(std::string_view containerKey) override;
    /// Null before the container is first initialized.
    IDataProvider* GetDataProvider(std::string_view containerKey) const;
    void ChangeDataContainerConfiguration(std::string_view containerKey,
                                          const Configuration::DataContainerConfigurationChange& change);

    DataSaveEvents& SaveEvents() override { return saveController->Events; }
    void CanSave(std::string_view containerKey, KeyResultCallback callback) override;
    void SaveAll(ResultCallback callback) override { SaveAll(false, std::move(callback)); }
    void SaveAllImmediately(ResultCallback callback) override { SaveAll(true, std::move(callback)); }
    void Save(std::string_view containerKey, KeyResultCallback callback) override;
    void SaveImmediately(std::string_view containerKey, KeyResultCallback callback) override;
    void SaveProperty(std::string_view propertyKey, KeyResultCallback callback) override;
    void SavePropertyImmediately(std::string_view propertyKey, KeyResultCallback callback) override;

    void ClearAll(ResultCallback callback) override;
    void Clear(std::string_view containerKey, KeyResultCallback callback) override;
    void ClearAllAndReinitialize(ResultCallback callback) override;
    void ClearAndReinitialize(std::string_view containerKey, KeyResultCallback callback) override;

    const std::vector<IProfile>& GetProfiles() const override { return profiles->GetProfiles(); }
    Keys GetProfilesKeys() const override { return profiles->GetProfilesKeys(); }
    const IProfile* GetProfile(std::string_view key) const override { return profiles->GetProfile(key); }
    NullableString CurrentProfileKey() const override;
    /// The property that holds the identifier of the profile to load at the next start. Null before the
    /// service is first initialized.
    const std::shared_ptr<TextProperty>& CurrentProfileIdentifierProperty() const {
        return currentProfileIdentifier;
    }
    std::string CurrentProfileIdentifier() const;
    void SetCurrentProfileIdentifier(std::string uniqueIdentifier);  ///< also saves the identifier
    void SwitchProfile(std::string_view profileKey) override;
    void GetProfileState(std::string_view profileKey, ProfileStateCallback callback) override;
    void GetProfileState(std::string_view profileKey, std::string_view containerKey,
                         ProfileStateCallback callback) override;
    void GetProfilesStates(ProfilesStatesCallback callback) override;
    void ClearProfileData(std::string_view profileKey, ResultCallback callback) override;
    void ClearProfileData(std::string_view profileKey, std::string_view containerKey,
                          KeyResultCallback callback) override;

    DataConflictController& Conflicts() override { return *conflictController; }

protected:
    void Initialize(std::function<void(bool succeeded)> callback) override;
    void Deinitialize(std::function<void()> callback) override;
    Properties& Registry() override { return *properties; }

private:
    using Result = DataOperationResult;

    void ReadConfiguration();
    void RegisterFormerTypeNames() const;
    void CheckIdentifiers() const;
    void StartContainers();
    void StartAddedContainers();
    Task<> Stop(std::function<void()> callback);

    /// If the service isn't initialized, logs the warning and returns a failure, else returns null. The
    /// warning's placeholders stand for `args`, and the last one for the name of the service.
    template <class... Args>
    std::optional<Result> Refuse(LogFormat warning, const Args&... args) const;
    std::optional<Result> RefuseClearing() const;
    void SaveAll(bool isImmediate, ResultCallback callback);
    void Save(std::string_view containerKey, bool isImmediate, const KeyResultCallback& callback);
    void SaveProperty(std::string_view propertyKey, bool isImmediate, const KeyResultCallback& callback);
    void DeleteProperty(std::string_view key, bool isImmediate, const ResultCallback& callback);
    void DeleteProperties(const Keys& keys, bool isImmediate, const ResultCallback& callback);
    void FindCurrentProfileIdentifier();
    const IProfile* FindProfile(std::string_view profileKey) const;

    std::shared_ptr<Configuration::DataConfigNode> node;
    const std::shared_ptr<Properties> properties = std::make_shared<Properties>();
    const std::shared_ptr<Profiles> profiles = std::make_shared<Profiles>();
    const std::shared_ptr<DataConflictController> conflictController =
        std::make_shared<DataConflictController>(profiles);
    const std::shared_ptr<DataContainerControllers> controllers =
        std::make_shared<DataContainerControllers>(properties);
    const std::shared_ptr<DataSaveController> saveController =
        std::make_shared<DataSaveController>(properties, controllers);
    AutomaticSaveController automaticSaveController{properties, controllers, saveController};
    std::shared_ptr<TextProperty> currentProfileIdentifier;
    std::string runningProfile;  ///< identifier of the loaded profile; SwitchProfile() doesn't change it
    bool isRestarting = false;   ///< set by SwitchProfile(), so that it restarts the SDK only once
    std::vector<ScopedConnection> connections;
};

}  // namespace Veltrane::Data
