/*
 * Carries out the application's decisions on data conflicts and records how they ended. A decision
 * on the whole conflict goes to each container's conflict, which runs at most one action. The
 * status object takes its keys from the conflict when it is constructed, then counts the results
 * added to it.
 */
#include "sdk/data/DataConflict.h"

namespace Veltrane::Data {

void DataContainerConflict::Decide(const std::function<void()>& action) {
    // The flag is set before the action runs, so a decision made from within the action does
    // nothing.
    if (std::exchange(isResolved, true)) return;
    if (action) action();
}

const ConflictingDataContainers* DataContainerConflict::Find(
    std::optional<std::string_view> profileKey) const {
    if (!profileKey) return containers.Find(Profiles::FirstProfileUniqueId);
    auto profile = profiles->GetProfile(*profileKey);
    if (profile) return containers.Find(profile->uniqueIdentifier);
    Log::ErrorFormat("Profile with id '{0}' not found. Unable to get container.", *profileKey);
    return nullptr;
}

bool IDataConflict::IsResolved() const {
    for (auto [key, conflict] : DataContainersConflicts) {
        if (!conflict->IsResolved()) return false;
    }
    return true;
}

void IDataConflict::ForEach(void (DataContainerConflict::*decide)()) {
    // The loop works on a copy, so a decision that changes the map can't disturb it.
    auto all = DataContainersConflicts;
    for (auto [key, conflict] : all) (conflict.get()->*decide)();
}

IDataConflictResolutionStatus::IDataConflictResolutionStatus(const IDataConflict& conflict) {
    for (auto [key, entry] : conflict.DataContainersConflicts) keys.push_back(key);
}

NullableString IDataConflictResolutionStatus::GetDataContainerConflictResolutionError(
    std::string_view key) const {
    auto error = errors.Find(key);
    return error ? NullableString(*error) : std::nullopt;
}

void IDataConflictResolutionStatus::AddResolved(const std::string& key, bool requiresRestart,
                                                const std::string& error) {
    ++resolved;
    if (!error.empty()) errors[key] = error;
    // One container that needs a restart is enough.
    isCoreRestartRequired |= requiresRestart;
}

}  // namespace Veltrane::Data
