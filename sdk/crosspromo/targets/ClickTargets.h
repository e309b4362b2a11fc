#pragma once

#include "platform/core/Routine.h"
#include "sdk/crosspromo/CachedRequests.h"
#include "sdk/crosspromo/Targets.h"

namespace Veltrane::CrossPromo {

/// Follows an advertisement's tracking links; what derives from it then takes the player to the game.
class ClickTarget : public IClickTarget {
public:
    static inline Signal<const IAdInfo&> Click;  ///< each click, by whichever target

    void Initialize() override {}
    void Deinitialize() override {}
    int32_t Priority() const override { return 0; }
    Task<bool> ExecuteClick(AdUnit adUnit, IAdInfo& adInfo) override;
    Task<bool> ExecuteClick(AdUnit adUnit, IAdInfo& adInfo, std::string appId,
                            std::vector<std::string> trackingEndpoints) override;

protected:
    static constexpr int MostRedirects = 10;

    /// A link into a store: nobody follows it any further.
    virtual bool MatchStoreUrl(std::string_view url) const = 0;
    /// The link into a store at which the tracking link ends, or nothing.
    Task<std::string> HandleRedirectClickEvent(std::string url);
    /// All of them, one after the other. The first link into a store counts.
    Task<std::string> FollowAll(std::vector<std::string> urls);

private:
    /// Links that found no connection; the next one that finds any sends them once more.
    struct Unsent {
        CachedRequests cachedRequests;
        bool isCacheRunning = false;
    };
    static Routine FireCachedRequests(std::shared_ptr<Unsent> unsent);

    std::shared_ptr<Unsent> unsent = std::make_shared<Unsent>();
};

/// To a web page.
class ClickTargetWeb : public ClickTarget {
public:
    using ClickTarget::ExecuteClick;
    int32_t Priority() const override { return 99; }
    Task<bool> ExecuteClick(AdUnit adUnit, IAdInfo& adInfo) override;

protected:
    bool MatchStoreUrl(std::string_view) const override { return false; }
};

/// To the store, or into the game when the player has it.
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
