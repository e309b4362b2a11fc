#pragma once

#include "sdk/crosspromo/IAd.h"

namespace Veltrane::CrossPromo {

class IClickTarget;

/// Keeps the advertisements of one ad unit and gives them out. For each unit, CrossPromoService creates the
/// first registered class that has the attribute ServesAdUnit with this unit:
///
///     void BannerController::Describe(TypeBuilder<BannerController>& type) {
///         type.With(ServesAdUnit{AdUnit::Banner});
///     }
class IAdUnitController {
public:
    virtual ~IAdUnitController() = default;
    virtual bool IsAvailable() const = 0;  ///< true once campaigns have arrived
    virtual void Initialize() = 0;
    virtual void Deinitialize() = 0;
    /// Returns null if no advertisement is ready.
    virtual std::shared_ptr<IAd> GetAdForPlacement(const std::string& placement) = 0;
    virtual void SetWaterfallsData(const std::vector<WaterfallEntry>& entries) = 0;  ///< adds campaigns
    virtual bool IsAdAvailableForPlacement(const std::string& placement) = 0;
    virtual void AdvanceQueue(const std::string& placement) = 0;  ///< moves on to the next advertisement
};

/// Attribute of a controller class: the ad unit that it serves.
struct ServesAdUnit {
    AdUnit unit;
};

/// Interface for controllers whose advertisements cover the whole screen.
class IFullscreenAdController {
public:
    virtual ~IFullscreenAdController() = default;
    virtual bool IsCurrentlyDisplayingFullscreenAd() const = 0;
};

/// Interface for the controller of the "more games" page, which shows all our games.
class IMoreGamesController {
public:
    using AdInfos = OrderedMap<std::string, DisplayedAdInfo>;  ///< the keys are package names of the apps

    virtual ~IMoreGamesController() = default;
    virtual void SetMoreGamesData(const std::string& contentUrl, const AdInfos& adInfos) = 0;
    virtual void SetClickTarget(std::shared_ptr<IClickTarget> clickTarget) = 0;
};

}  // namespace Veltrane::CrossPromo
