#pragma once

#include <functional>
#include <unordered_map>

#include "platform/core/Signal.h"
#include "platform/core/Task.h"
#include "sdk/crosspromo/AdData.h"

namespace Veltrane::Assets {
class IAssetFileDownloadRequest;
}

namespace Veltrane::CrossPromo {

/// Downloads the files of advertisements, a few at a time. A file that several advertisements need is
/// downloaded once. If a download fails because there is no connection or no space, it is delayed and tried
/// again later. After any other failure the file is refused, which means that it is never requested again.
/// Main thread only.
class AssetsDownloadManager {
public:
    ~AssetsDownloadManager() { StopAllDownloads(); }

    int32_t MaximumActiveDownloads = 3;
    /// Raised with a file's address when its download was refused, or when it was delayed although there is a
    /// connection.
    Signal<const std::string&> DownloadFailed;

    /// Requests a file for the advertisement `element`. When the file is downloaded, its path is written to
    /// Asset::LocalUri in `element`. Files with a lower `priority` are downloaded first. Each further request
    /// for a waiting file halves its `priority`, so that it is downloaded earlier.
    void QueueAssetDownload(const std::string& remoteUrl, bool isContent, AdDataPtr element,
                            int32_t priority);
    /// Reports that a downloaded file can't be read; ignored while offline. The first time, the file is
    /// deleted and downloaded again. If the new copy can't be read either, it is deleted and refused. Set
    /// `mayBeIntact` if the failure may have another cause: then the new copy is kept and used.
    void Discard(const std::string& localPath, bool mayBeIntact = false);
    void StopAllDownloads();  ///< clears the queue; running downloads go on
    bool IsQueued(std::string_view assetUrl) const;
    bool IsRefused(const std::string& assetUrl) const { return IsIn(State::Refused, assetUrl); }
    bool IsDelayed(const std::string& assetUrl) const { return IsIn(State::Delayed, assetUrl); }

private:
    static constexpr float FirstRetryDelay = 5, LongestRetryDelay = 80;  ///< seconds

    /// Ended: downloaded. Delayed: failed, but will be tried again. Refused: failed and won't be tried again.
    enum class State { Waiting, Downloading, Delayed, Ended, Refused };
    struct AssetRequest {
        std::string remoteUrl, localUrl;
        bool isContent = false;  ///< true for a video or picture, false for a page; only for debugging
        State state = State::Waiting;
        float priority = 0;
        uint64_t order = 0;               ///< serial number; at equal priority, the lowest comes first
        std::vector<AdDataPtr> elements;  ///< advertisements that wait for the file
        std::vector<std::weak_ptr<AdData>> supplied;  ///< advertisements that have got the file
        bool wasDamaged = false;                      ///< the first copy couldn't be read
    };

    bool IsIn(State state, const std::string& assetUrl) const;
    void ProcessQueue();
    void Start(AssetRequest& request);
    void OnSucceeded(Assets::IAssetFileDownloadRequest& download);
    void OnFailed(Assets::IAssetFileDownloadRequest& download);
    void Refuse(AssetRequest& request);
    void ReportFailure(const AssetRequest& request);
    void TryAgainLater();
    static void Deliver(const AssetRequest& request, AdData& element);
    static void Supply(AssetRequest& request, const AdDataPtr& element);

    /// All requests by the file's address; never removed.
    std::unordered_map<std::string, AssetRequest> requests;
    std::vector<AssetRequest*> queue;  ///< requests that wait to be started, not sorted
    int32_t activeDownloads = 0;
    uint64_t orders = 0;
    bool isProcessing = false;
    float retryDelay = FirstRetryDelay;
    bool isRetryDue = false;
    /// Callbacks hold a weak_ptr to it. It expires with this object, and late callbacks then do nothing.
    std::shared_ptr<int> lifetime = std::make_shared<int>();
};

}  // namespace Veltrane::CrossPromo
