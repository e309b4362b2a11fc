#include "sdk/crosspromo/pages/CampaignAd.h"

#include "sdk/core/Core.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/json/Exceptions.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo {

void RefuseDisposedAd() {
    Exceptions::Throw(std::logic_error(
        "This ad is disposed and should no longer be used. Request new ad through the service."));
}

bool CampaignAd::RefuseWhenDestroyed() const {
    if (isDestroyed) RefuseDisposedAd();
    return isDestroyed;
}

void CampaignAd::Click() { ReportClick().Detach(); }

Task<> CampaignAd::ReportClick() {
    auto self = shared_from_this();
    try {
        auto service = Core::GetService<CrossPromoService>();
        if (!service) throw std::logic_error("There is no service for clicks.");
        auto isHandled = co_await service->ExecuteClickAsync(UnitOfThis(), DisplayedAdInfo());
        currentlyDisplayedAdInfo.alreadyClicked = isHandled;
        Clicked.RaiseLogged(ListenerError);
    } catch (const TaskCancelled&) {
    } catch (const std::exception& error) {
        auto severity = UnitOfThis() == AdUnit::InteractiveIcon ? Severity::Warning : Severity::Error;
        auto text = UnitOfThis() == AdUnit::Rewarded ? "[CP] Exception during click: {0}"
                                                     : "[CP] Exception during click: {0}.";
        Log::WriteFormat(severity, 0, nullptr, text, error.what());
    }
}

void CampaignAd::Impress() {
    if (std::exchange(impressionTracked, true)) return;
    if (auto service = Core::GetService<CrossPromoService>())
        service->ExecuteImpression(UnitOfThis(), DisplayedAdInfo(), AdvancesQueue());
}

void CampaignAd::AddTrackingParam(const std::string& key, const std::string& value) {
    if (auto tracking = currentlyDisplayedAdInfo.TrackingEvents()) tracking->AddParameter(key, value);
}

}  // namespace Veltrane::CrossPromo
