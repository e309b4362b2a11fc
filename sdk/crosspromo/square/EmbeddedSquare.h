#pragma once

#include <functional>

#include "platform/scene/SceneObject.h"
#include "platform/videos/VideoPlayer.h"
#include "sdk/crosspromo/AdUnitControllerBase.h"

namespace Veltrane::CrossPromo {

/// Plays one campaign's film after the other into a picture, silently, until it is hidden. Whoever asked for
/// it shows the picture:
///
///     square->Shown.Add(…);  // with each film
///     square->Show(picture, &Owner(), [this](EmbeddedSquare&) { GoBackToNothing(); });
class EmbeddedSquare : public IAd, public std::enable_shared_from_this<EmbeddedSquare> {
public:
    static constexpr AdUnit Unit = AdUnit::EmbeddedSquare;
    using HideHandler = std::function<void(EmbeddedSquare& square)>;

    EmbeddedSquare(std::string assetUrl, CrossPromo::DisplayedAdInfo adInfo)
        : assetUrl(std::move(assetUrl)),
          currentlyDisplayedAdInfo(std::make_shared<CrossPromo::DisplayedAdInfo>(std::move(adInfo))) {}
    ~EmbeddedSquare() override { Stop(); }

    bool AutoExecuteImpression = true;
    bool AutoDisplayNextCreation = true;   ///< after the end of a film
    bool LoopCreationInManualMode = true;  ///< otherwise the end of the film is that of the square

    /// The handler is called once, whoever hides it: the square can't be used any more then.
    void Show(std::shared_ptr<Picture> targetTexture, SceneObject* host,
              HideHandler hideElementDisplayingAdHandler);
    void Show() override;  ///< a wrong call
    /// Whatever happens, the caller goes on.
    void Click() override;
    void Hide() override;
    void Destroy() override { Hide(); }
    void Impress() override;  ///< by hand, unless that happens by itself
    std::shared_ptr<CrossPromo::DisplayedAdInfo> DisplayedAdInfo() const override {
        return currentlyDisplayedAdInfo;
    }
    void AddTrackingParam(const std::string& key, const std::string& value) override;

private:
    bool IsUsable(bool tellFailure);
    void Play();
    void OnEnd();
    void ShowNext();
    void ShowNextAfter(float seconds);
    void Stop();
    void ExecuteImpression();
    Task<> ReportClick();
    void BehaveAfterClick();

    std::string assetUrl;
    std::shared_ptr<CrossPromo::DisplayedAdInfo> currentlyDisplayedAdInfo;  ///< another one with each film
    bool isDestroyed = false, isReportingClick = false;
    Ref<VideoPlayer> videoPlayer;
    Ref<SceneObject> hostObject;
    std::shared_ptr<Picture> renderTexture;
    HideHandler hideElementDisplayingAd;
    ScopedConnection end;
    CancellationSource hidden;  ///< what was to come later doesn't
    int armedClicks = 0;        ///< each lets the next click bring the next film
};

class EmbeddedSquareController : public AdUnitControllerBase {
public:
    static void Describe(TypeBuilder<EmbeddedSquareController>& type);
    std::shared_ptr<IAd> GetAdForPlacement(const std::string& placement) override;

protected:
    AdUnit SupportedAdUnit() const override { return AdUnit::EmbeddedSquare; }
};

}  // namespace Veltrane::CrossPromo
