#pragma once

#include "platform/core/Routine.h"
#include "sdk/crosspromo/AdUnitControllerBase.h"
#include "sdk/crosspromo/pages/CampaignAd.h"
#include "sdk/crosspromo/pages/WebViewPlugin.h"

namespace Veltrane::CrossPromo {

/// An advertisement that covers the whole screen. It is an HTML page that the plug-in shows. The caller
/// of GetAd() owns it, but its controller also keeps it alive while it is shown.
///
/// After Show(), the plug-in sends the event "shown". If its value is true, the impression is reported and
/// Shown is raised; otherwise ShowFailed is raised. After the plug-in's event "hidden", Hidden is raised one
/// frame later.
class FullscreenPage : public CampaignAd, public ISplitAd {
public:
    /// What differs between the kinds of pages: the ad unit, the name in the log, the plug-in's class and
    /// method, and the handler of the plug-in's events.
    struct Kind {
        AdUnit unit;
        const char *name, *className, *showMethod;
        void (*handleAdEvent)(const std::string& adId, const std::string& eventId, const std::string& data);
    };

    using CampaignAd::Click;
    using CampaignAd::Impress;
    void Show() override;
    void Click(const std::string& appId, const std::vector<std::string>& clickEndpoints) override;
    void Impress(const std::string& appId, const std::vector<std::string>& impressionEndpoints) override;
    void Hide() override { HideWithResult(false); }
    /// Raises Hidden in the next frame, and the advertisement can't be used again. Doesn't close the page on
    /// the screen: only the player or the plug-in can do that.
    void HideWithResult(bool grantReward);
    void OnAdExecuted(bool success);  ///< called when the plug-in has shown the page or failed to show it

protected:
    FullscreenPage(const Kind& kind, CrossPromo::DisplayedAdInfo adInfo, std::string localHostAssetUrl,
                   std::string localContentAssetUrl);
    AdUnit UnitOfThis() const override { return kind.unit; }
    virtual void OnHidden(bool /*grantReward*/) {}  ///< called before Hidden is raised

private:
    static Routine HideInNextFrame(std::shared_ptr<FullscreenPage> page, bool grantReward);
    Task<> ReportClick(std::string appId, std::vector<std::string> clickEndpoints);

    const Kind& kind;
    /// Paths of the page and of its video. The second is empty if the page has no video.
    std::string localHostAssetUrl, localContentAssetUrl;
};
using FullscreenPagePtr = std::shared_ptr<FullscreenPage>;

/// Base of the controllers of full-screen pages. Gives out the pages and passes the plug-in's events on to
/// them.
class FullscreenPageController : public AdUnitControllerBase, public IFullscreenAdController {
public:
    bool IsCurrentlyDisplayingFullscreenAd() const override { return isCurrentlyDisplayingFullscreenAd; }
    void Deinitialize() override { isCurrentlyDisplayingFullscreenAd = false; }
    std::shared_ptr<IAd> GetAdForPlacement(const std::string& placement) override;

protected:
    explicit FullscreenPageController(const FullscreenPage::Kind& kind) : kind(kind) {}
    AdUnit SupportedAdUnit() const override { return kind.unit; }
    virtual FullscreenPagePtr MakePage(DisplayedAdInfo adInfo, std::string hostUrl,
                                       std::string contentUrl) = 0;
    void Handle(const std::string& adId, const std::string& eventId, const std::string& data);
    static void WarnNobodyListens(const FullscreenPage::Kind& kind);

private:
    FullscreenPagePtr Find(const std::string& adId, const char* action) const;
    void OnHidden(const std::string& adId, bool grantReward);

    const FullscreenPage::Kind& kind;
    AdRegistry<FullscreenPage> activeAds;
    bool isCurrentlyDisplayingFullscreenAd = false;
};

/// Controller of pages of the class `Page`. If there are several, the last initialized one gets the plug-in's
/// events.
template <class Page>
class PageController : public FullscreenPageController {
public:
    static void Describe(TypeBuilder<PageController>& type) { type.With(ServesAdUnit{Page::Unit}); }
    PageController() : FullscreenPageController(Page::PageKind) {}
    ~PageController() override { Forget(); }

    void Initialize() override { controller = this; }
    void Deinitialize() override {
        Forget();
        FullscreenPageController::Deinitialize();
    }
    static void HandleAdEvent(const std::string& adId, const std::string& eventId, const std::string& data) {
        if (controller) return controller->Handle(adId, eventId, data);
        WarnNobodyListens(Page::PageKind);
    }

protected:
    FullscreenPagePtr MakePage(DisplayedAdInfo adInfo, std::string hostUrl, std::string contentUrl) override {
        return std::make_shared<Page>(std::move(adInfo), std::move(hostUrl), std::move(contentUrl));
    }

private:
    void Forget() {
        if (controller == this) controller = nullptr;
    }
    static inline PageController* controller = nullptr;
};

}  // namespace Veltrane::CrossPromo
