#include "sdk/ads/mediation/UserJourneyService.h"

#include "platform/android/Android.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/services/IAttributionService.h"

namespace Veltrane::Advertisements {

void IUserJourneyService::Describe(TypeBuilder<IUserJourneyService>& type) {
    type.With(ServiceIdentifyingTypeAttribute{});
}

namespace Mediation {

void AndroidMediationUserJourneyService::Describe(TypeBuilder<AndroidMediationUserJourneyService>& type) {
    type.With(RequiredServicesAttribute());
}

void MediationUserJourneyService::StartUserJourney(const std::string&) {
    auto attribution =
        journey->userId.empty() ? Core::GetService<Attribution::IAttributionService>() : nullptr;
    if (attribution) journey->userId = attribution->UniqueDeviceId();
    journey->mediationStarted = true;
}

void AndroidMediationUserJourneyService::StartUserJourney(const std::string& appKey) {
    MediationUserJourneyService::StartUserJourney(appKey);
    auto& java = Android::Current();
    auto companion = java.Class(CompanionClass)->Get<JavaRef>("getInstance");
    auto builder = java.New(ConfigurationClass);
    builder->Call("setUserId", {journey->userId});
    companion->Call("initialize", {java.CurrentActivity(), appKey, builder->Call("build")});
}

void AndroidMediationUserJourneyService::ChangeUserId(const std::string& value) {
    MediationUserJourneyService::ChangeUserId(value);
    if (journey->mediationStarted)
        Android::Current().Class(CompanionClass)->Get<JavaRef>("getInstance")->Call("changeUserId", {value});
}

}  // namespace Mediation

void RegisterUserJourneyService(TypeRegistry& types) {
    using namespace Mediation;
    types.AddInterface<IUserJourneyService, ICoreService>("Veltrane.Advertisements.IUserJourneyService");
    types.Add<MediationUserJourneyService, CoreService, IUserJourneyService>(
        "Veltrane.Advertisements.Mediation.MediationUserJourneyService");
    types.Add<AndroidMediationUserJourneyService, MediationUserJourneyService>(
        "Veltrane.Advertisements.Mediation.AndroidMediationUserJourneyService");
}

}  // namespace Veltrane::Advertisements
