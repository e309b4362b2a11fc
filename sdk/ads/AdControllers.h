#pragma once

#include <functional>
#include <memory>
#include <string>

#include "sdk/ads/AdResult.h"
#include "sdk/ads/AdState.h"
#include "sdk/ads/IAdUnitProvider.h"

namespace Veltrane::Advertisements {

/// A placement names the place in the game where an advertisement is shown, for example "shop".
inline constexpr const char* DefaultPlacement = "default";

/// The part of IAdUnitController that doesn't depend on the type of the result. Main thread only.
class IAdUnitControllerBase : public virtual IAdState {
public:
    virtual bool IsReady() const = 0;    ///< an advertisement can be shown at once
    virtual bool IsShowing() const = 0;  ///< an advertisement is on screen
    /// Raised after each preparation; the argument tells whether an advertisement is ready.
    Signal<bool> AvailabilityChanged;

    virtual void Initialize() = 0;  ///< only AdvertisementsService calls this and Deinitialize()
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
    Signal<> ShowFailed;  ///< raised when a show has failed, just before Finished
    Signal<> Clicked;
    /// Raised once at the end of each show, whether it succeeded or not. The result is never null.
    Signal<const std::shared_ptr<T>&> Finished;
};

/// Shows one kind of advertisement (an ad unit), whichever provider it comes from. This is the game's
/// interface to advertisements. T is the interface of the results.
///
///     rewarded->Show([](auto& result) { if (result->WasRewarded) Pay(); }, "double_money");
template <class T>
class IAdUnitController : public virtual IAdUnitControllerBase, public IAdStateChangeEvents<T> {
public:
    using PrepareCallback = std::function<void(bool isReady)>;
    using ResultCallback = std::function<void(const std::shared_ptr<T>& result)>;
    using IAdUnitControllerBase::Prepare;
    using IAdUnitControllerBase::Show;

    /// The provider that the ad unit's ISelector chose for the next or current show. Null if none is chosen
    /// yet. Each show ends the choice, except for banners, which keep their provider.
    virtual std::shared_ptr<IAdUnitProvider<T>> CurrentProvider() const = 0;
    /// Loads an advertisement if none is ready. Calls the callback once: with true when an advertisement is
    /// ready, with false when none could be loaded.
    virtual void Prepare(PrepareCallback callback, const std::string& placement = DefaultPlacement) = 0;
    /// Calls the callback once, when the show has ended or failed. If another show is running or being
    /// prepared, no new one begins, and the callbacks of all calls get that show's result. To pay a reward
    /// only once, don't call this function again before the callback has been called.
    virtual void Show(ResultCallback callback, const std::string& placement = DefaultPlacement) = 0;
    virtual const AdUnitProviders<T>& Providers() const = 0;
};

class IInterstitialController : public virtual IAdUnitController<IInterstitialAdResult> {};
class IRewardedController : public virtual IAdUnitController<IRewardedAdResult> {
public:
    /// Raised for a reward that Finished hasn't reported, because the provider reported it too late or showed
    /// the video without a request. The listener must still grant the reward.
    Signal<const std::shared_ptr<IRewardedAdResult>&> RewardedLate;
};
class IBannerController : public virtual IAdUnitController<IBannerAdResult> {
public:
    virtual void Hide() = 0;
    virtual void Destroy() = 0;  ///< removes the banner and unloads it
};

}  // namespace Veltrane::Advertisements
