/*
 * Turns the saving modes of the containers into event subscriptions. AttachSaveEvents() takes a
 * snapshot of the modes, and the handlers decide by that snapshot, not by the current
 * configuration. Containers that aren't ManualOnly are saved on pause and quit. In Aggresive ones,
 * a property is also saved when it is created or its value changes, for which Follow() keeps one
 * subscription per property. UpdateConfigSettings() renews everything when the modes differ from
 * the snapshot.
 */
#include "sdk/data/AutomaticSaveController.h"

#include <algorithm>

#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"

namespace Veltrane::Data {
namespace {

OrderedMap<std::string, SavingMode> ModesOf(const DataContainerControllers& controllers) {
    OrderedMap<std::string, SavingMode> modes;
    for (auto [key, controller] : controllers.Controllers())
        modes.Add(key, controller->Configuration().savingMode);
    return modes;
}

}  // namespace

AutomaticSaveController::AutomaticSaveController(std::shared_ptr<Properties> properties,
                                                 std::shared_ptr<DataContainerControllers> controllers,
                                                 std::shared_ptr<DataSaveController> saveController)
    : properties(std::move(properties)),
      controllers(std::move(controllers)),
      saveController(std::move(saveController)) {}

void AutomaticSaveController::AttachSaveEvents() {
    Log::Info("Attaching automatic save events..");
    // Must come first, because the counts below and IsAggressive() read the snapshot.
    modes = ModesOf(*controllers);
    auto count = [&](auto isCounted) {
        size_t found = 0;
        for (auto [key, mode] : modes) found += isCounted(mode);
        return found;
    };
    // Aggresive containers count here too. With one container each of ManualOnly and Aggresive,
    // both `minimal` and `aggressive` are 1.
    auto minimal = count([](SavingMode mode) { return mode != SavingMode::ManualOnly; });
    if (minimal == 0) return;
    Log::InfoFormat("Attaching automatic save events for '{0}' minimal containers.", minimal);
    connections.push_back(Core::BehaviourHost->ApplicationPause().Add([this](bool isPaused) {
        if (isPaused) SaveContainers();
    }));
    connections.push_back(Core::BehaviourHost->ApplicationQuit().Add([this] { SaveContainers(); }));

    auto aggressive = count([](SavingMode mode) { return mode == SavingMode::Aggresive; });
    // Without such a container no property needs watching, so the subscriptions to property events
    // are omitted.
    if (aggressive == 0) return;
    Log::InfoFormat("Attaching automatic save events for '{0}' aggressive containers.", aggressive);
    connections.push_back(properties->RecordChanged.Add(this, &AutomaticSaveController::Follow));
    connections.push_back(properties->PropertyCreated.Add([this](PropertyData& record) {
        if (IsAggressive(record)) SaveProperty(record, "it was just created");
    }));
    // The map's keys are addresses. If the entry of a removed record stayed, a new record at the
    // same address could be mistaken for it.
    connections.push_back(
        properties->PropertyRemoved.Add([this](PropertyData& record) { followed.erase(&record); }));
    // Properties that exist already are followed here, since the events above only report what
    // happens from now on.
    for (auto [key, record] : properties->All()) Follow(*record);
}

// The snapshot is empty afterwards, so a later UpdateConfigSettings() attaches the events again if
// there is any container.
void AutomaticSaveController::DetachSaveEvents() {
    connections.clear();
    followed.clear();
    modes.clear();
}

void AutomaticSaveController::UpdateConfigSettings() {
    if (ModesOf(*controllers) == modes) return;
    // AttachSaveEvents() only appends connections. Without detaching first, the old handlers would
    // remain and save everything twice.
    DetachSaveEvents();
    AttachSaveEvents();
}

void AutomaticSaveController::SaveContainers() {
    // The loop uses a copy, so that it stays valid if the snapshot is replaced during a save.
    auto all = modes;
    for (auto [key, mode] : all) {
        if (mode != SavingMode::ManualOnly) saveController->SaveContainer(key, true);
    }
}

bool AutomaticSaveController::IsAggressive(const PropertyData& record) const {
    // A container that is missing from the snapshot, for example one added since, counts as not
    // aggressive.
    auto mode = modes.Find(record.CurrentDataContainerKey());
    return mode && *mode == SavingMode::Aggresive;
}

/// Listens to changes of the property if its container has the mode Aggresive, else stops listening. Called
/// again whenever the property moves to another container or `Property` is replaced.
void AutomaticSaveController::Follow(PropertyData& record) {
    if (!IsAggressive(record)) {
        followed.erase(&record);
        return;
    }
    // Creates an empty entry for a new record. Its null pointer differs from any existing
    // property, so the subscription is made below. If the same property is already followed,
    // nothing changes.
    auto& known = followed[&record];
    if (known.property == record.Property.get()) return;
    known.property = record.Property.get();
    known.connection =
        record.WhenUpdated([this](PropertyData& changed) { SaveProperty(changed, "its value changed"); });
}

void AutomaticSaveController::SaveProperty(PropertyData& record, std::string_view reason) {
    Log::InfoFormat("Saving property '{0}' in container '{1}' because {2}.", record.Key,
                    record.CurrentDataContainerKey(), reason);
    saveController->SaveProperty(record.Key, true);
}

}  // namespace Veltrane::Data
