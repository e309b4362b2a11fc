#include "sdk/crosspromo/targets/ImpressionTargets.h"

#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/crosspromo/NetworkHandler.h"
#include "sdk/crosspromo/targets/SendLink.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo {
namespace {

Task<bool> SendAll(std::vector<std::string> links, const char* message) {
    bool isDelivered = false;
    for (auto& link : links) {
        Log::InfoFormat(message, link);
        if (Trim(link).empty()) continue;
        auto isSent = false;
        try {
            auto handler = NetworkHandler::Create();
            isSent = co_await handler->SendGetAsync(link, "[CP]");
        } catch (const TaskCancelled&) {
            throw;
        } catch (const std::exception& error) {  // go on, because the other links may work
            Log::WarningFormat("[CP] Impression tracking failed -> URL: {0}, Error: {1}", link, error.what());
        }
        Log::InfoFormat("[CP] Impression tracking request was {0}.", isSent ? "success" : "failure");
        isDelivered |= isSent;
    }
    co_return isDelivered;
}

void ProcessLinks(const IAdInfo& adInfo, std::vector<std::string>& links) {
    if (auto tracking = adInfo.TrackingEvents()) links = tracking->ProcessUrls(links);
}

}  // namespace

Task<bool> WebRequestImpressionTarget::ExecuteImpression(AdUnit, IAdInfo& adInfo) {
    return ExecuteImpression(adInfo, adInfo.Impressions(), false);
}

Task<bool> WebRequestImpressionTarget::ExecuteImpression(IAdInfo& adInfo, std::vector<std::string> links) {
    return ExecuteImpression(adInfo, std::move(links), false);
}

Task<bool> WebRequestImpressionTarget::ExecuteImpression(IAdInfo& adInfo, std::vector<std::string> links,
                                                         bool processUrls) {
    if (processUrls) ProcessLinks(adInfo, links);
    bool isDelivered = false;
    for (auto& link : links) {
        if (Trim(link).empty()) {
            Log::Warning("[CP] Skipping null, empty, or whitespace impression URL.");
            continue;
        }
        auto answer = co_await SendLink(link, true);
        constexpr int FirstError = 400;
        if (answer.problem == WebProblem::None && answer.status < FirstError) {
            isDelivered = true;
            Log::InfoFormat("[CP] Impression tracking link fired -> {0}", link);
        } else {
            Log::WarningFormat(
                "[CP] Impression tracking failed -> URL: {0}, Error: {1}", link,
                answer.problem == WebProblem::None ? Format("HTTP {0}", answer.status) : answer.reason);
        }
    }
    co_return isDelivered;
}

Task<bool> DefaultImpressionTarget::ExecuteImpression(AdUnit, IAdInfo& adInfo) {
    return SendAll(adInfo.Impressions(), "[CP] impression {0}.");
}

Task<bool> DefaultImpressionTarget::ExecuteImpression(IAdInfo& adInfo, std::vector<std::string> links) {
    return ExecuteImpression(adInfo, std::move(links), true);
}

Task<bool> DefaultImpressionTarget::ExecuteImpression(IAdInfo& adInfo, std::vector<std::string> links,
                                                      bool processUrls) {
    if (processUrls) ProcessLinks(adInfo, links);
    return SendAll(std::move(links), "[CP] Sent impression at {0}.");
}

void RegisterImpressionTargets(TypeRegistry& types) {
    types.Add<WebRequestImpressionTarget, IImpressionTarget>(
        "Veltrane.CrossPromo.WebRequestImpressionTarget");
    types.Add<DefaultImpressionTarget, IImpressionTarget>("Veltrane.CrossPromo.DefaultImpressionTarget");
}

}  // namespace Veltrane::CrossPromo
