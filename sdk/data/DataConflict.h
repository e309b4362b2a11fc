#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sdk/data/DataContainer.h"
#include "sdk/data/Profiles.h"

namespace Veltrane::Data {

/// Two versions of one container's data, for each profile. Only the first decision counts.
class DataContainerConflict {
public:
    using Container = std::shared_ptr<IReadonlyDataContainer>;
    DataContainerConflict(std::shared_ptr<const Profiles> profiles, ContainerConflicts containers,
                          ConflictActions actions)
        : profiles(std::move(profiles)), containers(std::move(containers)), actions(std::move(actions)) {}

    bool IsResolved() const { return isResolved; }
    void UseCurrentData() { Decide(actions.useCurrent); }
    void UseAlternativeData() { Decide(actions.useAlternative); }
    void ConflictResolutionFailed() { Decide(actions.resolutionFailed); }

    const ContainerConflicts& ConflictingDataContainers() const { return containers; }
    /// None when there is no such profile or no conflict for it. Without a key: of the first profile.
    Container GetCurrentReadOnlyDataContainer(std::optional<std::string_view> profileKey = {}) const {
        auto pair = Find(profileKey);
        return pair ? pair->CurrentDataContainer : nullptr;
    }
    Container GetAlternativeReadOnlyDataContainer(std::optional<std::string_view> profileKey = {}) const {
        auto pair = Find(profileKey);
        return pair ? pair->AlternativeDataContainer : nullptr;
    }
    bool ProfileConflictExists(std::string_view profileKey) const { return Find(profileKey); }

private:
    using Pair = Data::ConflictingDataContainers;
    void Decide(const std::function<void()>& action);
    const Pair* Find(std::optional<std::string_view> profileKey) const;

    std::shared_ptr<const Profiles> profiles;
    ContainerConflicts containers;
    ConflictActions actions;
    bool isResolved = false;
};

/// What the application has to decide: for all containers at once, or for each.
class IDataConflict {
public:
    OrderedMap<std::string, std::shared_ptr<DataContainerConflict>>
        DataContainersConflicts;  ///< by container

    bool IsResolved() const;
    void UseCurrentData() { ForEach(&DataContainerConflict::UseCurrentData); }
    void UseAlternativeData() { ForEach(&DataContainerConflict::UseAlternativeData); }
    void ConflictResolutionFailed() { ForEach(&DataContainerConflict::ConflictResolutionFailed); }

    /// One container's, see there; none when it has no conflict.
    using Container = DataContainerConflict::Container;
    Container GetCurrentReadOnlyDataContainer(std::string_view dataContainerKey,
                                              std::optional<std::string_view> profileKey = {}) const {
        auto conflict = DataContainersConflicts.Find(dataContainerKey);
        return conflict ? (*conflict)->GetCurrentReadOnlyDataContainer(profileKey) : nullptr;
    }
    Container GetAlternativeReadOnlyDataContainer(std::string_view dataContainerKey,
                                                  std::optional<std::string_view> profileKey = {}) const {
        auto conflict = DataContainersConflicts.Find(dataContainerKey);
        return conflict ? (*conflict)->GetAlternativeReadOnlyDataContainer(profileKey) : nullptr;
    }

private:
    void ForEach(void (DataContainerConflict::*decide)());
};

/// How the containers of one conflict got on.
class IDataConflictResolutionStatus {
public:
    explicit IDataConflictResolutionStatus(const IDataConflict& conflict);

    const std::vector<std::string>& ConflictingDataContainersKeys() const { return keys; }
    bool IsCoreRestartRequired() const { return isCoreRestartRequired; }
    bool IsSuccessful() const { return errors.empty() && IsComplete(); }
    bool IsDataContainerConflictResolutionSuccessful(std::string_view key) const {
        return !errors.Contains(key);
    }
    NullableString GetDataContainerConflictResolutionError(std::string_view key) const;

    bool IsComplete() const { return resolved == keys.size(); }
    size_t ResolvedConflictsCount() const { return resolved; }
    void AddResolved(const std::string& key, bool requiresRestart, const std::string& error);

private:
    std::vector<std::string> keys;
    OrderedMap<std::string, std::string> errors;
    size_t resolved = 0;
    bool isCoreRestartRequired = false;
};

}  // namespace Veltrane::Data
