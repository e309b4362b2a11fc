#pragma once

#include "platform/core/Signal.h"
#include "sdk/crosspromo/AdData.h"

namespace Veltrane::CrossPromo {

class CrossPromoService;

/// The advertisements of one placement, which take turns. Files are fetched shortly before they are needed.
///
///     a search ── those that weren't ready before ── from the current one on ── the first ready one stays
///     an impression ── Advance() ── the next one's turn
class AdQueue {
public:
    AdQueue(CrossPromoService& service, std::string placementId);

    const std::string placementId;

    size_t Size() const { return queue.size(); }
    void Add(AdDataPtr ad) { queue.push_back(std::move(ad)); }
    void Advance();
    /// Of that many different advertisements.
    void StartDownloadingAssets(size_t adsDownloadedInAdvance);
    /// Asks for what the next incomplete advertisement lacks.
    void QueueNextAdForDownload() { RequestMissingFiles(0); }
    bool IsNextAdAvailable(bool requireHostContent, bool requireAssetContent) {
        return GetNextReadyQueueElement(requireHostContent, requireAssetContent) != nullptr;
    }
    /// One whose files are all there, with a page or a video where that is required; or none. Searching
    /// moves the queue on, so don't keep what it said.
    AdDataPtr GetNextReadyQueueElement(bool requireHostContent, bool requireAssetContent);

private:
    enum class Readiness { Ready, Unsuitable, Incomplete };

    Readiness Test(size_t position, bool requireHostContent, bool requireAssetContent) const;
    size_t RequestMissingFiles(size_t steps);
    bool WillNeverCome(const AdData& ad) const;
    void MoveOn();

    CrossPromoService& service;
    std::vector<AdDataPtr> queue;
    size_t currentAdIndex = 0;             ///< may be the size: the next search wraps it
    std::vector<size_t> notReadyElements;  ///< positions that lacked files when last looked at
    bool isAnyAdReady = false;             ///< ever
    ScopedConnection missed;
};

}  // namespace Veltrane::CrossPromo
