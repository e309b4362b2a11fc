#pragma once

#include <functional>
#include <memory>
#include <string>

#include "sdk/ads/AdResult.h"
#include "sdk/ads/AdState.h"
#include "sdk/ads/IAdUnitProvider.h"

namespace Veltrane::Advertisements {

inline constexpr const char* DefaultPlacement = "default";

/// What is the same for all ad units. Main thread only.
class IAdUnitControllerBase : public virtual IAdState {
public:
    virtual bool IsReady() const = 0;    ///< an advertisement can be shown at once
    virtual bool IsShowing() const = 0;  ///< one is on screen
    Signal<bool> AvailabilityChanged;    ///< how each preparation ended

    virtual void Initialize() = 0;  ///< this and the next: for the service that owns it
    virtual void Deinitialize() = 0;

    virtual void Prepare(const std::string& placement = DefaultPlacement) = 0;
    virtual void Show(const std::string& placement = DefaultPlacement) = 0;
};

template <class T>
class IAdStateChangeEvents {
public:
    virtual ~IAdStateChangeEvents() = default;
    Signal<> Ready;
    Signal<> PrepareFailed;
    Signal<> WillShow;
    Signal<> Showing;
    Signal<> ShowFailed;  ///< Finished follows
    Signal<> Clicked;
    Signal<const std::shared_ptr<T>&> Finished;  ///< once for each Show(), whatever came of it; never none
};

/// What the game talks to: one kind of advertisement, whoever serves it.
///
///     rewarded->Show([](auto& result) { if (result->WasRewarded) Pay(); }, "double_money");
template <class T>
class IAdUnitController : public virtual IAdUnitControllerBase, public IAdStateChangeEvents<T> {
public:
    using PrepareCallback = std::function<void(bool isReady)>;
    using ResultCallback = std::function<void(const std::shared_ptr<T>& result)>;
    using IAdUnitControllerBase::Prepare;
    using IAdUnitControllerBase::Show;

    /// Chosen last; none again once its advertisement has ended.
    virtual std::shared_ptr<IAdUnitProvider<T>> CurrentProvider() const = 0;
    /// Each callback comes once.
    virtual void Prepare(PrepareCallback callback, const std::string& placement = DefaultPlacement) = 0;
    virtual void Show(ResultCallback callback, const std::string& placement = DefaultPlacement) = 0;
    virtual const AdUnitProviders<T>& Providers() const = 0;
};

class IInterstitialController : public virtual IAdUnitController<IInterstitialAdResult> {};
class IRewardedController : public virtual IAdUnitController<IRewardedAdResult> {
public:
    /// One was watched to its end, though its request has been told otherwise: it is still to be paid for.
    Signal<const std::shared_ptr<IRewardedAdResult>&> RewardedLate;
};
class IBannerController : public virtual IAdUnitController<IBannerAdResult> {
public:
    virtual void Hide() = 0;
    virtual void Destroy() = 0;  ///< and gives back what was loaded
};

}  // namespace Veltrane::Advertisements
