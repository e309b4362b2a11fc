/*
 * Turns the attribution library's answers into stored results and signals for the rest of the SDK.
 * Conversion and deep link answers are copied, posted to the main thread and handled there, so the
 * stored results change on that thread only. Each handler updates its status before it raises a
 * signal, so receivers can already read the new state. Purchase validation answers are just
 * logged.
 */
#include "sdk/services/attribution/AppsFlyerListener.h"

#include "platform/core/MainThread.h"
#include "sdk/log/Log.h"

namespace Veltrane::Attribution::AppsFlyer {
namespace {
constexpr std::string_view ServiceName = "AppsFlyerService";
constexpr std::string_view ListenerError = "Error after an answer of the attribution: ";
}  // namespace

/// The library raises its signals on its own thread. Their handlers run later on the main thread.
void AppsFlyerListener::ListenTo(AttributionKit& kit) {
    auto moved = [this](auto method) {
        // The listener must be owned by a shared pointer, or the weak pointer stays empty and the
        // answers are dropped. It also lets a posted answer lapse if the listener is gone by then.
        return [method, known = weak_from_this()](const auto& answer) {
            // The answer is captured by value, because the reference may not outlive the library's
            // call.
            MainThread::Current().Post([method, known, answer] {
                if (auto living = known.lock()) ((*living).*method)(answer);
            });
        };
    };
    auto logged = [](std::string_view callback) {
        // Keeps only a view of the name, so callers must pass text that lives on, such as a
        // literal. These handlers log directly, without the move to the main thread.
        return [callback](const std::string& text) {
            Log::InfoFormat("{0} :: {1} :: {2}", "AppsFlyerListener", callback, text);
        };
    };
    conversionSuccess = kit.ConversionDataSuccess.Add(moved(&AppsFlyerListener::OnConversionDataSuccess));
    conversionFail = kit.ConversionDataFail.Add(moved(&AppsFlyerListener::OnConversionDataFail));
    deepLinkReceived = kit.DeepLinkReceived.Add(moved(&AppsFlyerListener::OnDeepLinkReceived));
    purchaseValidated = kit.PurchaseValidated.Add(logged("didReceivePurchaseRevenueValidationInfo"));
    purchaseRefused = kit.PurchaseRefused.Add(logged("didReceivePurchaseRevenueError"));
}

void AppsFlyerListener::OnConversionDataSuccess(const std::string& text) {
    Log::InfoFormat("{0} :: {1} :: conversionData={2}", ServiceName, "OnConversionDataSuccess", text);
    try {
        conversionData = AttributionKit::Current().ReadConversionData(text);
    } catch (const std::exception& error) {
        Log::WarningFormat("{0} :: {1} :: Exception while parsing conversion data={2}", ServiceName,
                           "OnConversionDataSuccess", error.what());
        // If reading fails, data from an earlier answer is still in place. It then counts as
        // received and is raised again; only without such data is the failure reported.
        if (!conversionData) {
            conversionStatus = Attribution::ConversionStatus::Failed;
            ConversionDataFailed.RaiseLogged(ListenerError, std::string(error.what()));
            return;
        }
    }
    conversionStatus = Attribution::ConversionStatus::Received;
    ConversionDataReceived.RaiseLogged(ListenerError, *conversionData);
}

void AppsFlyerListener::OnConversionDataFail(const std::string& error) {
    Log::InfoFormat("{0} :: {1} :: error={2}", ServiceName, "OnConversionDataFail", error);
    // Earlier conversion data isn't cleared, so ConversionData() can return data while the status
    // is Failed.
    conversionStatus = Attribution::ConversionStatus::Failed;
    ConversionDataFailed.RaiseLogged(ListenerError, error);
}

void AppsFlyerListener::OnDeepLinkReceived(const AttributionKit::DeepLink& link) {
    using Status = AttributionKit::DeepLink::Status;
    if (link.status == Status::Found) {
        deepLinkData = link.data;
        deepLinkStatus = Attribution::DeepLinkStatus::Found;
        DeepLinkDataReceived.RaiseLogged(ListenerError, *deepLinkData);
        return;
    }
    auto isError = link.status == Status::Error;
    // Data of an earlier link is kept here too; only the status tells how the latest search ended.
    deepLinkStatus = isError ? Attribution::DeepLinkStatus::Error : Attribution::DeepLinkStatus::NotFound;
    DeepLinkDataFailed.RaiseLogged(ListenerError,
                                   isError ? "Deep link Error:  " + link.error : "Deep link not found");
}

}  // namespace Veltrane::Attribution::AppsFlyer
