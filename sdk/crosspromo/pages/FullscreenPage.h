#pragma once

#include "platform/core/Routine.h"
#include "sdk/crosspromo/AdUnitControllerBase.h"
#include "sdk/crosspromo/pages/CampaignAd.h"
#include "sdk/crosspromo/pages/WebViewPlugin.h"

namespace Veltrane::CrossPromo {

/// A page over the whole screen that the plug-in shows. It belongs to who asked for it; its controller knows
/// it until it was closed.
///
///     Show() ─ plug-in ─┬─ "shown" true ── impression ─ Shown ── clicks … ─┬─ "hidden" ── a frame ── Hidden
///                       └─ "shown" false ─ ShowFailed ─────────────────────┘
class FullscreenPage : public CampaignAd, public ISplitAd {
public:
    /// How the plug-in and the log name its kind.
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
    void HideWithResult(bool grantReward);  ///< a frame later
    void OnAdExecuted(bool success);

protected:
    FullscreenPage(const Kind& kind, CrossPromo::DisplayedAdInfo adInfo, std::string localHostAssetUrl,
                   std::string localContentAssetUrl);
    AdUnit UnitOfThis() const override { return kind.unit; }
    virtual void OnHidden(bool /*grantReward*/) {}  ///< just before it is told

private:
    static Routine HideInNextFrame(std::shared_ptr<FullscreenPage> page, bool grantReward);
    Task<> ReportClick(std::string appId, std::vector<std::string> clickEndpoints);

    const Kind& kind;
    std::string localHostAssetUrl, localContentAssetUrl;  ///< the page's file, and its video's or none
};
using FullscreenPagePtr = std::shared_ptr<FullscreenPage>;

/// Hands out pages of one kind and passes on to them what the plug-in tells.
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
    static void TellNobodyListens(const FullscreenPage::Kind& kind);

private:
    FullscreenPagePtr Find(const std::string& adId, const char* deed) const;
    void OnHidden(const std::string& adId, bool grantReward);

    const FullscreenPage::Kind& kind;
    LivingAds<FullscreenPage> activeAds;
    bool isCurrentlyDisplayingFullscreenAd = false;
};

/// The one that was started last hears of the plug-in's events.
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
        TellNobodyListens(Page::PageKind);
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
