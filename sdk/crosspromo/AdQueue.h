#pragma once

#include <functional>

#include "platform/core/Signal.h"
#include "sdk/crosspromo/AdData.h"

namespace Veltrane::CrossPromo {

class CrossPromoService;

/// The advertisements of one placement, which are shown in turn. Their files are downloaded shortly before
/// they are needed.
///
/// GetNextReadyQueueElement() first tries the advertisements that lacked files in earlier searches, then the
/// others, from the current position on. After an advertisement was seen, call Advance() to move on to the
/// next.
class AdQueue {
public:
    using Condition = std::function<bool(const AdData&)>;

    AdQueue(CrossPromoService& service, std::string placementId);

    const std::string placementId;

    size_t Size() const { return queue.size(); }
    void Add(AdDataPtr ad) { queue.push_back(std::move(ad)); }
    void Advance();
    /// Requests the missing files of the next `adsDownloadedInAdvance` advertisements that lack any.
    void StartDownloadingAssets(size_t adsDownloadedInAdvance);
    /// Requests the missing files of the next incomplete advertisement. If there is a condition, only
    /// considers those that fulfil it.
    void QueueNextAdForDownload(const Condition& condition = nullptr) { RequestMissingFiles(0, condition); }
    bool IsNextAdAvailable(bool requireHostContent, bool requireAssetContent) {
        return GetNextReadyQueueElement(requireHostContent, requireAssetContent) != nullptr;
    }
    /// Finds an advertisement whose files are all downloaded. Returns null if there is none. The flags demand
    /// that it has an HTML page (`requireHostContent`) or a video or picture (`requireAssetContent`). The
    /// search changes the queue's position, so the next call may return another advertisement.
    AdDataPtr GetNextReadyQueueElement(bool requireHostContent, bool requireAssetContent);
    /// Whether an advertisement is ready that has a video or picture and fulfils the condition. Unlike the
    /// other searches, this one changes nothing.
    bool HasReady(const Condition& condition) const;

private:
    enum class Readiness { Ready, Unsuitable, Incomplete };

    Readiness Test(size_t position, bool requireHostContent, bool requireAssetContent) const;
    size_t RequestMissingFiles(size_t steps, const Condition& condition = nullptr);
    bool WillNeverCome(const AdData& ad) const;
    void SkipRefusedContents();
    void MoveOn();

    CrossPromoService& service;
    std::vector<AdDataPtr> queue;
    size_t currentAdIndex = 0;             ///< if past the end, the next search starts at 0
    std::vector<size_t> notReadyElements;  ///< positions of ads whose files were missing in a search
    bool isAnyAdReady = false;             ///< true after a search has found an ad that was ready
    ScopedConnection downloadFailed;
};

}  // namespace Veltrane::CrossPromo
