#pragma once

#include <memory>
#include <string>

#include "sdk/business/BusinessLogicConfigNode.h"
#include "sdk/business/EventHistory.h"
#include "sdk/services/IAttributionService.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"

namespace Veltrane::BusinessLogic {

/// Reports to the vendors which advertisements were shown, clicked or failed, and to the analytics service
/// which advertisement has brought the player here. Main thread only.
class BasicAnalyticsTracking {
public:
    explicit BasicAnalyticsTracking(const Configuration::BusinessLogicConfigNode& configNode);

    /// `remoteConfig` contains the values of the remote configuration, or is null if none are available.
    void SetConfiguration(const Configuration::BusinessLogicConfigNode& configNode,
                          const Firebase::RemoteValues* remoteConfig);
    void TrackAdDisplay(const std::string& adType, const std::string& placement);
    void TrackAdFail(const std::string& adType, const std::string& placement);
    void TrackAdFill(const std::string& adType);
    void TrackAdClick(bool isCrossPromotion);
    void ConversionDataReceived(const Attribution::IAttributionService::Data* conversionData);
    void ConversionDataFail(const std::string& error);
    EventHistory& History() { return *eventHistory; }

private:
    /// Which vendors get an event for each click on an advertisement.
    struct ClickListeners {
        bool facebook = false, mmp = false;
    };

    std::shared_ptr<EventHistory> eventHistory;
    ClickListeners mediationClicks, crossPromotionClicks;
};

}  // namespace Veltrane::BusinessLogic
