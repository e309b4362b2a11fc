#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "sdk/ads/AdState.h"

namespace Veltrane::Advertisements {

/// Loads and shows the advertisements of one source. Prepare() ends in the state Ready or PrepareFailed.
/// Show() leads to Showing, any number of Clicked, then Finished; or to ShowFailed. All reports come on the
/// main thread.
class IAdProvider : public virtual IAdState {
public:
    virtual void Initialize() = 0;  ///< once, before all else
    virtual void Deinitialize() = 0;
    virtual void Prepare(const std::string& placement) = 0;  ///< may come again while it loads
    virtual void Show(const std::string& placement) = 0;
    virtual bool IsReady() const = 0;
    virtual double ExpectedRevenue() const = 0;  ///< of one impression of the loaded advertisement
};

/// For the ad unit whose result interface is T. The unit's controller makes one of each registered class:
///
///     types.Add<HouseAdProvider, IAdUnitProvider<IRewardedAdResult>, ICrossPromoProvider>("…");
template <class T>
class IAdUnitProvider : public virtual IAdProvider {
public:
    virtual std::shared_ptr<T> CurrentResult() = 0;  ///< of the running or the last show
};

template <class T>
using AdUnitProviders = std::vector<std::shared_ptr<IAdUnitProvider<T>>>;

// What a provider may be, too.

/// Can take its advertisement off the screen.
class IHideableAdProvider {
public:
    virtual ~IHideableAdProvider() = default;
    virtual void Hide() = 0;
};

/// Can give back what it has loaded.
class IDestroyableAdProvider {
public:
    virtual ~IDestroyableAdProvider() = default;
    virtual void Destroy() = 0;
};

/// Its platform may allow no more advertisements for a placement.
class IPlacementCap {
public:
    virtual ~IPlacementCap() = default;
    virtual bool IsCapped(const std::string& placement) const = 0;
};

/// Shows our own games.
class ICrossPromoProvider {
public:
    virtual ~ICrossPromoProvider() = default;
    /// For the tracking of the next impression.
    virtual void AddTrackingParameter(const std::string& key, const std::string& value) = 0;
};

/// Only there for tests on a device, which the configuration allows.
class IDummyProvider {
public:
    virtual ~IDummyProvider() = default;
};

}  // namespace Veltrane::Advertisements
