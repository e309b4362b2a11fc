#include "sdk/crosspromo/AdQueue.h"

#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo {

AdQueue::AdQueue(CrossPromoService& service, std::string placementId)
    : placementId(std::move(placementId)), service(service) {
    downloadFailed = service.AssetsDownloadManager().DownloadFailed.Add([this](const std::string& url) {
        auto names = [&](const AdDataPtr& ad) {
            return ad->remoteHostAssetUrl() == url || ad->remoteContentAssetUrl() == url;
        };
        if (std::ranges::any_of(queue, names)) QueueNextAdForDownload();
    });
}

void AdQueue::Advance() {
    if (currentAdIndex < queue.size()) queue[currentAdIndex]->RotateContent();
    ++currentAdIndex;
    QueueNextAdForDownload();
}

void AdQueue::StartDownloadingAssets(size_t adsDownloadedInAdvance) {
    Log::InfoFormat("[CP] Starting assets prewarm for placement {0}", placementId);
    size_t steps = 0;
    for (size_t i = 0; i < adsDownloadedInAdvance && steps < queue.size(); ++i) {
        steps = RequestMissingFiles(steps);
    }
}

bool AdQueue::WillNeverCome(const AdData& ad) const {
    auto& downloads = service.AssetsDownloadManager();
    return (!ad.ContentAssetReady() && downloads.IsRefused(ad.remoteContentAssetUrl())) ||
           (!ad.HostAssetReady() && downloads.IsRefused(ad.remoteHostAssetUrl()));
}

/// Replaces each creative whose files can't be downloaded by the next one of the same advertisement. If none
/// of them can be downloaded, the creative stays as it was.
void AdQueue::SkipRefusedContents() {
    for (auto& ad : queue) {
        for (size_t i = 0; i < ad->contents.size() && WillNeverCome(*ad); ++i) ad->RotateContent();
    }
}

/// Requests the files of the next advertisement that lacks any. The search starts `steps` positions after the
/// current advertisement. If an earlier download of these files has failed and is delayed, also requests the
/// files of the advertisement after it. To continue the search, pass the returned value as `steps` to the
/// next call. If there is a condition, only considers advertisements that fulfil it.
size_t AdQueue::RequestMissingFiles(size_t steps, const Condition& condition) {
    constexpr int32_t Priority = 2;
    auto& downloads = service.AssetsDownloadManager();
    SkipRefusedContents();
    while (steps < queue.size()) {
        auto ad = queue[(currentAdIndex + steps++) % queue.size()];
        if (condition && !condition(*ad)) continue;
        auto needsVideo = !ad->ContentAssetReady(), needsPage = !ad->HostAssetReady();
        if (!(needsVideo || needsPage) || !service.CanShowAd(*ad) || WillNeverCome(*ad)) continue;
        auto isDelayed = (needsVideo && downloads.IsDelayed(ad->remoteContentAssetUrl())) ||
                         (needsPage && downloads.IsDelayed(ad->remoteHostAssetUrl()));
        if (needsVideo) downloads.QueueAssetDownload(ad->remoteContentAssetUrl(), true, ad, Priority);
        if (needsPage) downloads.QueueAssetDownload(ad->remoteHostAssetUrl(), false, ad, Priority);
        if (!isDelayed) break;
    }
    return steps;
}

AdQueue::Readiness AdQueue::Test(size_t position, bool requireHostContent, bool requireAssetContent) const {
    auto& ad = *queue[position];
    if (!ad.CurrentContent() || (requireHostContent && ad.remoteHostAssetUrl().empty()) ||
        (requireAssetContent && ad.remoteContentAssetUrl().empty()) || !service.CanShowAd(ad)) {
        return Readiness::Unsuitable;
    }
    return ad.HasFiles() ? Readiness::Ready : Readiness::Incomplete;
}

bool AdQueue::HasReady(const Condition& condition) const {
    for (size_t i = 0; i < queue.size(); ++i) {
        if (queue[i]->HasFiles() && condition(*queue[i]) && Test(i, false, true) == Readiness::Ready)
            return true;
    }
    return false;
}

void AdQueue::MoveOn() {
    if (++currentAdIndex >= queue.size()) currentAdIndex = 0;
}

AdDataPtr AdQueue::GetNextReadyQueueElement(bool requireHostContent, bool requireAssetContent) {
    auto test = [&](size_t position) { return Test(position, requireHostContent, requireAssetContent); };
    // HasFiles() comes first because it is fast, and some callers search in every frame. Test() is slow: it
    // asks the device whether the promoted app is installed.
    auto isReady = [&](size_t position) {
        return queue[position]->HasFiles() && test(position) == Readiness::Ready;
    };
    for (size_t i = 0; !isAnyAdReady && i < queue.size(); ++i) isAnyAdReady = isReady(i);
    if (!isAnyAdReady) return nullptr;
    if (currentAdIndex >= queue.size()) currentAdIndex = 0;

    for (auto entry = notReadyElements.begin(); entry != notReadyElements.end(); ++entry) {
        auto position = *entry;
        if (!isReady(position)) continue;
        notReadyElements.erase(entry);
        Log::InfoFormat("[CP] Next ad is ready at {0} of {1}", position + 1, queue.size());
        return queue[position];
    }
    for (size_t step = 0; step < queue.size(); ++step) {
        auto isRemembered = std::ranges::find(notReadyElements, currentAdIndex) != notReadyElements.end();
        if (isRemembered) {
            MoveOn();
            continue;
        }
        auto readiness = test(currentAdIndex);
        if (readiness == Readiness::Ready) return queue[currentAdIndex];
        if (readiness == Readiness::Incomplete) notReadyElements.push_back(currentAdIndex);
        MoveOn();
        QueueNextAdForDownload();
    }
    return nullptr;
}

}  // namespace Veltrane::CrossPromo
