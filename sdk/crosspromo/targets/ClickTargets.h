#pragma once

#include "platform/core/Routine.h"
#include "sdk/crosspromo/CachedRequests.h"
#include "sdk/crosspromo/Targets.h"

namespace Veltrane::CrossPromo {

/// Base of the classes that handle clicks on advertisements. It has functions to request the tracking links.
/// The derived classes then open the promoted app or a page about it.
class ClickTarget : public IClickTarget {
public:
    static inline Signal<const IAdInfo&> Click;  ///< raised for each click, by all targets

    void Initialize() override {}
    void Deinitialize() override {}
    int32_t Priority() const override { return 0; }
    Task<bool> ExecuteClick(AdUnit adUnit, IAdInfo& adInfo) override;
    Task<bool> ExecuteClick(AdUnit adUnit, IAdInfo& adInfo, std::string appId,
                            std::vector<std::string> trackingEndpoints) override;

protected:
    static constexpr int MostRedirects = 10;

    /// True for a link to an app store. Redirects aren't followed beyond such a link.
    virtual bool MatchStoreUrl(std::string_view url) const = 0;
    /// Requests a tracking link and follows its redirects. Returns the link to an app store at which they
    /// end, or an empty text.
    Task<std::string> HandleRedirectClickEvent(std::string url);
    /// Calls HandleRedirectClickEvent() for all links, one after the other. Returns the first link to an app
    /// store.
    Task<std::string> FollowAll(std::vector<std::string> urls);

private:
    /// Tracking links that failed because there was no connection. They are requested once more after the
    /// next request that gets an answer.
    struct Unsent {
        CachedRequests cachedRequests;
        bool isCacheRunning = false;
    };
    static Routine FireCachedRequests(std::shared_ptr<Unsent> unsent);

    std::shared_ptr<Unsent> unsent = std::make_shared<Unsent>();
};

/// Opens the web page of the campaign, if it has one.
class ClickTargetWeb : public ClickTarget {
public:
    using ClickTarget::ExecuteClick;
    int32_t Priority() const override { return 99; }
    Task<bool> ExecuteClick(AdUnit adUnit, IAdInfo& adInfo) override;

protected:
    bool MatchStoreUrl(std::string_view) const override { return false; }
};

/// Opens the campaign's DirectClickLink, otherwise its link to a store. If it has neither, opens the promoted
/// app if it is known to be installed, otherwise the app's page in its store.
class ClickTargetAndroid : public ClickTarget {
public:
    int32_t Priority() const override { return 100; }
    Task<bool> ExecuteClick(AdUnit adUnit, IAdInfo& adInfo) override;
    Task<bool> ExecuteClick(AdUnit adUnit, IAdInfo& adInfo, std::string appId,
                            std::vector<std::string> trackingEndpoints) override;

protected:
    bool MatchStoreUrl(std::string_view url) const override;
};

}  // namespace Veltrane::CrossPromo
