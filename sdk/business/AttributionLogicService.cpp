/*
 * Collects the version texts of a few SDK modules into a parameter map and hands the map to the
 * attribution service once, when this service initializes. GetAdditionalData() builds the map from
 * CoreModuleInfo without using any object state, so it can be called without an instance. Errors
 * while collecting are logged and don't reach the caller, which then gets the entries stored so
 * far.
 */
#include "sdk/business/AttributionLogicService.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/business/ModuleIds.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/log/Log.h"
#include "sdk/util/CoreModuleInfo.h"

namespace Veltrane::BusinessLogic {

using Attribution::IAttributionService;
using ModuleInfo::CoreModuleInfo;

namespace {

constexpr std::string_view ServiceName = "AttributionLogicService", Step = "SendAdditionalData";

/// Returns the version of an SDK module, or an empty text if the build doesn't contain the module.
std::string VersionOf(const char* moduleId) {
    auto module = CoreModuleInfo::Modules().Find(moduleId);
    return module ? module->Version().ToString() : "";
}

}  // namespace

IAttributionService::Parameters AttributionLogicService::GetAdditionalData() {
    IAttributionService::Parameters data;
    try {
        // Decides both which mediation module is reported under "ads" and the suffix of "razir"
        // below, so the two entries agree.
        auto hasPrimary = CoreModuleInfo::HasKey(ModuleIds::PrimaryMediation);
        data["ads"] = VersionOf(hasPrimary ? ModuleIds::PrimaryMediation : ModuleIds::OtherMediation);
        data["af"] = VersionOf(ModuleIds::Attribution);
        auto facade = VersionOf(ModuleIds::Facade);
        // With facade version 1.2.0 and the primary mediation this gives "1.2.0 ME". Without a
        // facade and without the primary mediation it gives "- AL".
        data["razir"] = (facade.empty() ? "-" : facade) + (hasPrimary ? " ME" : " AL");
        Log::InfoFormat("{0} :: {1} :: zqsdk :: {2}", ServiceName, Step, data["razir"]);
    } catch (const std::exception& error) {
        Log::ErrorFormat("{0} :: {1} :: Error while sending AppsFlyer Additional Metadata.\n{2}", ServiceName,
                         Step, error.what());
    }
    return data;
}

void AttributionLogicService::Initialize() {
    auto attribution = Core::GetService<IAttributionService>();
    if (!attribution) return;
    Log::InfoFormat("{0} :: {1}", ServiceName, Step);
    attribution->SetAdditionalData(GetAdditionalData());
}

void AttributionLogicService::Describe(TypeBuilder<AttributionLogicService>& type) {
    // Initialize() looks for the attribution service once and doesn't try again, so that service
    // has to start first.
    type.With(RequiredServicesAttribute{}).With(InitializeAfterServicesAttribute::Of<IAttributionService>());
}

void RegisterAttributionLogicService(TypeRegistry& types) {
    types.Add<AttributionLogicService, CoreService>("Veltrane.BusinessLogic.AttributionLogicService");
}

}  // namespace Veltrane::BusinessLogic
