/*
 * Creates one controller for each ad result type, starts them, and hands them out by result type.
 * InitializeService does its work on the first call, whether that comes directly or through a
 * lookup in FindController. The list and the flag survive DeinitializeService, so a later lookup
 * returns the stopped controller and starts nothing again.
 */
#include "sdk/ads/AdvertisementsService.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "sdk/ads/AdUnits.h"
#include "sdk/ads/AdvertisementsConfigNode.h"
#include "sdk/ads/TypeLabel.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/log/Log.h"

namespace Veltrane::Advertisements {

void AdvertisementsService::Describe(TypeBuilder<AdvertisementsService>& type) {
    type.With(RequiredServicesAttribute())
        .With(InitializeAfterServicesAttribute{
            {"Veltrane.Host.IBehaviourHostService", "Veltrane.Attribution.IAttributionService",
             "Veltrane.Privacy.IConsentService", "Veltrane.Advertisements.IUserJourneyService"}});
}

void AdvertisementsService::InitializeService() {
    // The flag is set before the work begins. If a controller looks up another one during its own
    // start, the nested call returns here instead of building the list a second time.
    // IsInitialized() is therefore already true while the controllers are starting.
    if (std::exchange(isInitialized, true)) return;
    auto node = Configuration::AdvertisementsConfigNode::Current();
    configNode = node;
    if (node->adUnitConfigs.empty()) {
        Log::InfoFormat("[{0}] No ad unit configurations found, creating defaults", "AdvertisementsService");
    }
    node->InitializeTypes();
    // Creation and start are separate loops, so the list is complete before the first Initialize()
    // runs and a controller can find those that start after it.
    for (auto unit : GetAdResultTypes()) {
        if (auto controller = CreateController(*unit)) controllers.push_back({unit, std::move(controller)});
    }
    for (auto& unit : controllers)  // a controller that fails must not stop the others
        RunLogged([&] { unit.controller->Initialize(); }, "An ad unit does not start: ");
    if (Core::BehaviourHost)
        quit = Core::BehaviourHost->ApplicationQuit().Add(this, &AdvertisementsService::DeinitializeService);
}

std::shared_ptr<IAdUnitControllerBase> AdvertisementsService::CreateController(const Type& resultType) {
    auto found = GetControllerTypes(resultType);
    // Several candidates are only logged; the first one in the list is used.
    if (found.size() > 1) {
        Log::InfoFormat("[{0}:{1}] Multiple controller types found for {2},", "AdvertisementsService",
                        "Initialize", resultType.Name());
    }
    auto& type = *found.front();
    auto object = type.Create();
    auto controller = type.Cast(object.get(), TypeOf<IAdUnitControllerBase>());
    // The returned pointer points to the interface inside the object but shares ownership of the
    // whole object. If the cast gives null, the pointer tests as false and InitializeService
    // leaves the unit out.
    return {object, static_cast<IAdUnitControllerBase*>(controller)};
}

/// Stops the controllers but keeps the objects, because the game may still use its pointers to them.
void AdvertisementsService::DeinitializeService() {
    // This method runs on quit and again from the destructor, so a controller's Deinitialize()
    // must accept a second call.
    quit.Disconnect();
    for (auto& unit : controllers) unit.controller->Deinitialize();
}

std::shared_ptr<IAdUnitControllerBase> AdvertisementsService::FindController(const Type& resultType) {
    InitializeService();
    // Types are compared by address, not by name.
    auto found = std::ranges::find(controllers, &resultType, &Unit::resultType);
    if (found != controllers.end()) return found->controller;
    Log::InfoFormat("[{0}:{1}] could not find an instance of controller for result type {2}",
                    "AdvertisementsService", "GetAdUnitController", resultType.Name());
    return nullptr;
}

void RegisterAdvertisementsService(TypeRegistry& types) {
    types.Add<AdvertisementsService, IAdvertisementsService>("Veltrane.Advertisements.AdvertisementsService");
}

}  // namespace Veltrane::Advertisements
