#pragma once

#include <functional>

#include "platform/scene/SceneObject.h"
#include "platform/videos/VideoPlayer.h"
#include "sdk/crosspromo/AdUnitControllerBase.h"

namespace Veltrane::CrossPromo {

/// Plays the videos of campaigns into a picture, one after the other and without sound, until it is hidden.
/// The caller has to show the picture, for example in an Image:
///
///     square->Shown.Add(…);  // raised for each video
///     square->Show(picture, &Owner(), [this](EmbeddedSquare&) { GoBackToNothing(); });
class EmbeddedSquare : public IAd, public std::enable_shared_from_this<EmbeddedSquare> {
public:
    static constexpr AdUnit Unit = AdUnit::EmbeddedSquare;
    using HideHandler = std::function<void(EmbeddedSquare& square)>;

    EmbeddedSquare(std::string assetUrl, CrossPromo::DisplayedAdInfo adInfo)
        : assetUrl(std::move(assetUrl)),
          currentlyDisplayedAdInfo(std::make_shared<CrossPromo::DisplayedAdInfo>(std::move(adInfo))) {}
    ~EmbeddedSquare() override { Stop(); }

    bool AutoExecuteImpression = true;    ///< reports an impression for each video; if false, call Impress()
    bool AutoDisplayNextCreation = true;  ///< after each video, plays that of another campaign
    /// Decides what happens at the end of a video if AutoDisplayNextCreation is false: true repeats the
    /// video, false hides the square.
    bool LoopCreationInManualMode = true;

    /// Starts to play into `targetTexture`. The video player is added to the object `host`. The handler is
    /// called once, when the square is hidden for any reason. After that, the square can't be used again.
    void Show(std::shared_ptr<Picture> targetTexture, SceneObject* host,
              HideHandler hideElementDisplayingAdHandler);
    void Show() override;  ///< not supported: reports an error; use the function above
    /// Never throws: errors are logged.
    void Click() override;
    void Hide() override;
    void Destroy() override { Hide(); }
    void Impress() override;  ///< does nothing if AutoExecuteImpression is true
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
    std::shared_ptr<CrossPromo::DisplayedAdInfo> currentlyDisplayedAdInfo;  ///< replaced for each video
    bool isDestroyed = false, isReportingClick = false;
    Ref<VideoPlayer> videoPlayer;
    Ref<SceneObject> hostObject;
    std::shared_ptr<Picture> renderTexture;
    HideHandler hideElementDisplayingAd;
    ScopedConnection end;
    CancellationSource hidden;  ///< cancelled when the square is hidden; ends the wait for the next video
    bool nextClickChangesVideo = false;
};

/// Creates an EmbeddedSquare for the next campaign in the queue.
class EmbeddedSquareController : public AdUnitControllerBase {
public:
    static void Describe(TypeBuilder<EmbeddedSquareController>& type);
    std::shared_ptr<IAd> GetAdForPlacement(const std::string& placement) override;

protected:
    AdUnit SupportedAdUnit() const override { return AdUnit::EmbeddedSquare; }
};

}  // namespace Veltrane::CrossPromo
