#pragma once

#include <memory>
#include <string>

#include "sdk/business/BusinessLogicConfigNode.h"
#include "sdk/business/EventHistory.h"
#include "sdk/services/IAttributionService.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"

namespace Veltrane::BusinessLogic {

/// Tells the vendors how advertisements went, and the analytics where the player came from. Main thread only.
class BasicAnalyticsTracking {
public:
    explicit BasicAnalyticsTracking(const Configuration::BusinessLogicConfigNode& configNode);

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
    struct ClickListeners {
        bool facebook = false, mmp = false;
    };

    std::shared_ptr<EventHistory> eventHistory;
    ClickListeners mediationClicks, crossPromotionClicks;
};

}  // namespace Veltrane::BusinessLogic
