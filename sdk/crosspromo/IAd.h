#pragma once

#include "platform/core/Signal.h"
#include "sdk/crosspromo/DisplayedAdInfo.h"

namespace Veltrane::CrossPromo {

/// An advertisement to show, from CrossPromoService::GetAd(). Each class has a constant `Unit` with its ad
/// unit, which makes calls like GetAd<Banner>() possible:
///
///     class Banner : public IAd {
///     public:
///         static constexpr AdUnit Unit = AdUnit::Banner;
class IAd {
public:
    virtual ~IAd() = default;

    /// Log message for exceptions from handlers of these signals, see Signal::RaiseLogged(). An exception
    /// must not keep the other handlers from being called, because the game may be paused until Hidden is
    /// raised.
    static constexpr std::string_view ListenerError = "Error after an ad's event: ";

    Signal<> Shown;
    Signal<> Hidden;
    Signal<> ShowFailed;
    /// Raised after a click: by EmbeddedSquare and MoreGames at once, by others when it has been handled.
    Signal<> Clicked;

    /// Returns the data that is passed on with clicks and impressions. Most ads return a new copy each time,
    /// so changes to it are lost. EmbeddedSquare returns its own object, so changes to it last.
    virtual std::shared_ptr<CrossPromo::DisplayedAdInfo> DisplayedAdInfo() const = 0;
    virtual void Show() = 0;
    virtual void Click() = 0;
    virtual void Hide() = 0;
    virtual void Destroy() = 0;  ///< the advertisement can't be shown again afterwards
    virtual void Impress() = 0;  ///< reports that the player has seen the advertisement
    virtual void AddTrackingParam(const std::string& key, const std::string& value) = 0;
};

/// An advertisement that promotes several apps on one page. Clicks and impressions are reported for each app.
class ISplitAd {
public:
    virtual ~ISplitAd() = default;
    virtual void Click(const std::string& appId, const std::vector<std::string>& clickEndpoints) = 0;
    virtual void Impress(const std::string& appId, const std::vector<std::string>& impressionEndpoints) = 0;
};

}  // namespace Veltrane::CrossPromo
