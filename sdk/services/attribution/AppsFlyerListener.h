#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/vendors/AttributionKit.h"
#include "sdk/services/IAttributionService.h"

namespace Veltrane::Attribution::AppsFlyer {

/// Receives and keeps the results of the attribution library, also while the SDK is stopped. Its signals are
/// raised on the main thread.
class AppsFlyerListener : public std::enable_shared_from_this<AppsFlyerListener> {
public:
    using Data = IAttributionService::Data;

    void ListenTo(AttributionKit& kit);  ///< the vendor's library; replaces the previous one

    Attribution::ConversionStatus ConversionStatus() const { return conversionStatus; }
    const Data* ConversionData() const { return conversionData ? &*conversionData : nullptr; }
    Attribution::DeepLinkStatus DeepLinkStatus() const { return deepLinkStatus; }
    const Data* DeepLinkData() const { return deepLinkData ? &*deepLinkData : nullptr; }

    Signal<const Data&> ConversionDataReceived, DeepLinkDataReceived;
    Signal<const std::string&> ConversionDataFailed, DeepLinkDataFailed;

private:
    void OnConversionDataSuccess(const std::string& text);
    void OnConversionDataFail(const std::string& error);
    void OnDeepLinkReceived(const AttributionKit::DeepLink& link);

    Attribution::ConversionStatus conversionStatus = Attribution::ConversionStatus::Unspecified;
    Attribution::DeepLinkStatus deepLinkStatus = Attribution::DeepLinkStatus::Unspecified;
    std::optional<Data> conversionData, deepLinkData;
    ScopedConnection conversionSuccess, conversionFail, deepLinkReceived, purchaseValidated, purchaseRefused;
};

}  // namespace Veltrane::Attribution::AppsFlyer
