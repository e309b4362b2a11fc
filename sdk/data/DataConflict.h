#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sdk/data/DataContainer.h"
#include "sdk/data/Profiles.h"

namespace Veltrane::Data {

/// The conflict between two versions of a container's data, which may concern several profiles. End it by
/// UseCurrentData(), UseAlternativeData() or ConflictResolutionFailed(). Only the first of these calls has an
/// effect.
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
    /// These two functions return the current and the alternative version of a profile's data. They return
    /// null if the profile doesn't exist or has no conflict. Without a key, they use the profile whose
    /// identifier is FirstProfileUniqueId.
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

/// The conflicts of all containers. The application resolves all of them together by the methods below, or
/// each one by the methods of its DataContainerConflict.
class IDataConflict {
public:
    OrderedMap<std::string, std::shared_ptr<DataContainerConflict>>
        DataContainersConflicts;  ///< conflicts by container key

    bool IsResolved() const;
    void UseCurrentData() { ForEach(&DataContainerConflict::UseCurrentData); }
    void UseAlternativeData() { ForEach(&DataContainerConflict::UseAlternativeData); }
    void ConflictResolutionFailed() { ForEach(&DataContainerConflict::ConflictResolutionFailed); }

    using Container = DataContainerConflict::Container;
    /// These two functions call the function of the same name in the container's DataContainerConflict. They
    /// return null if the container has no conflict.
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

/// How the resolution of an IDataConflict ended, for each container.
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
