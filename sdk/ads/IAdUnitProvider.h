#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/ads/AdState.h"

namespace Veltrane::Advertisements {

/// Loads and shows the advertisements of one source, for example of a mediation library. It reports its
/// progress through StateChanged, on the main thread:
///
///     Prepare() → Preparing → Ready or PrepareFailed
///     Show() → Showing → Clicked, once for each click → Finished
///     Show() → ShowFailed, if the advertisement can't be shown
class IAdProvider : public virtual IAdState {
public:
    virtual void Initialize() = 0;  ///< called once, before everything else
    virtual void Deinitialize() = 0;
    /// Begins to load an advertisement. The controller may call this again before the loading has ended.
    virtual void Prepare(const std::string& placement) = 0;
    virtual void Show(const std::string& placement) = 0;
    virtual bool IsReady() const = 0;
    virtual double ExpectedRevenue() const = 0;  ///< US dollars, for showing the loaded advertisement once
    virtual const Type& ResultType() const = 0;  ///< result interface of the provider's ad unit
};

/// A provider for the ad unit with the result interface T. The ad unit's controller creates one object of
/// each class that is registered like this:
///
///     types.Add<HouseAdProvider, IAdUnitProvider<IRewardedAdResult>, ICrossPromoProvider>("…");
template <class T>
class IAdUnitProvider : public virtual IAdProvider {
public:
    virtual std::shared_ptr<T> CurrentResult() = 0;  ///< result of the current show, or else of the last show
    const Type& ResultType() const override { return TypeOf<T>(); }
};

template <class T>
using AdUnitProviders = std::vector<std::shared_ptr<IAdUnitProvider<T>>>;

// Interfaces that a provider can implement in addition

/// A provider that can take its advertisement off the screen.
class IHideableAdProvider {
public:
    virtual ~IHideableAdProvider() = default;
    virtual void Hide() = 0;
};

/// A provider that can unload its advertisement.
class IDestroyableAdProvider {
public:
    virtual ~IDestroyableAdProvider() = default;
    virtual void Destroy() = 0;
};

/// A provider that may show only a limited number of advertisements for each placement.
class IPlacementCap {
public:
    virtual ~IPlacementCap() = default;
    virtual bool IsCapped(const std::string& placement) const = 0;  ///< the limit is reached
};

/// A provider of advertisements for our own games (cross-promotion).
class ICrossPromoProvider {
public:
    virtual ~ICrossPromoProvider() = default;
    /// Adds a parameter to the web requests that report the next advertisement's impression and clicks.
    virtual void AddTrackingParameter(const std::string& key, const std::string& value) = 0;
};

/// Marks a provider that exists only for tests. Controllers don't create it unless the configuration sets
/// useDummyProvidersOnDevice.
class IDummyProvider {
public:
    virtual ~IDummyProvider() = default;
};

}  // namespace Veltrane::Advertisements
