#pragma once

#include "sdk/crosspromo/IAd.h"

namespace Veltrane::CrossPromo {

class IClickTarget;

/// Keeps and hands out the advertisements of one unit. The service makes one of each registered class that
/// says which unit it serves:
///
///     void BannerController::Describe(TypeBuilder<BannerController>& type) {
///         type.With(ServesAdUnit{AdUnit::Banner});
///     }
class IAdUnitController {
public:
    virtual ~IAdUnitController() = default;
    virtual bool IsAvailable() const = 0;  ///< campaigns have arrived
    virtual void Initialize() = 0;
    virtual void Deinitialize() = 0;
    virtual std::shared_ptr<IAd> GetAdForPlacement(const std::string& placement) = 0;  ///< or none
    virtual void SetWaterfallsData(const std::vector<WaterfallEntry>& entries) = 0;
    virtual bool IsAdAvailableForPlacement(const std::string& placement) = 0;
    virtual void AdvanceQueue(const std::string& placement) = 0;
};

/// On a class of controllers.
struct ServesAdUnit {
    AdUnit unit;
};

/// On a controller whose advertisements cover the screen.
class IFullscreenAdController {
public:
    virtual ~IFullscreenAdController() = default;
    virtual bool IsCurrentlyDisplayingFullscreenAd() const = 0;
};

/// Shows all our games on one page.
class IMoreGamesController {
public:
    using AdInfos = OrderedMap<std::string, DisplayedAdInfo>;  ///< by the apps' packages

    virtual ~IMoreGamesController() = default;
    virtual void SetMoreGamesData(const std::string& contentUrl, const AdInfos& adInfos) = 0;
    virtual void SetClickTarget(std::shared_ptr<IClickTarget> clickTarget) = 0;
};

}  // namespace Veltrane::CrossPromo
