#pragma once

#include "platform/core/Signal.h"
#include "sdk/crosspromo/DisplayedAdInfo.h"

namespace Veltrane::CrossPromo {

/// An advertisement that somebody may show. Each kind of it tells its unit, so that it can be asked for by
/// type:
///
///     class Banner : public IAd {
///     public:
///         static constexpr AdUnit Unit = AdUnit::Banner;
class IAd {
public:
    virtual ~IAd() = default;

    /// One listener's error keeps no other from hearing: a game may stand still until an ad is hidden.
    static constexpr std::string_view ListenerError = "Error after an ad's event: ";

    Signal<> Shown;
    Signal<> Hidden;
    Signal<> ShowFailed;
    Signal<> Clicked;  ///< the click was dealt with

    /// Clicks and impressions are told about this record. Most ads return a new copy each time; the video
    /// square returns its own, so changes to that stay.
    virtual std::shared_ptr<CrossPromo::DisplayedAdInfo> DisplayedAdInfo() const = 0;
    virtual void Show() = 0;
    virtual void Click() = 0;
    virtual void Hide() = 0;
    virtual void Destroy() = 0;  ///< nobody will use it any more
    virtual void Impress() = 0;
    virtual void AddTrackingParam(const std::string& key, const std::string& value) = 0;
};

/// One creative that promotes several apps.
class ISplitAd {
public:
    virtual ~ISplitAd() = default;
    virtual void Click(const std::string& appId, const std::vector<std::string>& clickEndpoints) = 0;
    virtual void Impress(const std::string& appId, const std::vector<std::string>& impressionEndpoints) = 0;
};

}  // namespace Veltrane::CrossPromo
