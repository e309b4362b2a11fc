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

/// Fetches the files of advertisements, some at a time, each once for all who want it. What the server
/// refuses isn't asked for again; what can't be had now is, later. Main thread only.
class AssetsDownloadManager {
public:
    ~AssetsDownloadManager() { StopAllDownloads(); }

    int32_t MaximumActiveDownloads = 3;
    Signal<const std::string&> Missed;  ///< the address of a file that won't come, or not soon

    /// The element's assets with this address get the path as soon as it is there. Lower priorities come
    /// first; who asks again for a waiting file makes it more urgent.
    void QueueAssetDownload(const std::string& remoteUrl, bool isContent, AdDataPtr element,
                            int32_t priority);
    /// For a file that can't be read. It is fetched anew, once: then the server's is no better, and it is
    /// refused, unless it may be sound and another one at fault.
    void Discard(const std::string& localPath, bool mayBeSound = false);
    void StopAllDownloads();  ///< drops what waits; what runs is finished
    bool IsQueued(std::string_view assetUrl) const;
    bool IsRefused(const std::string& assetUrl) const { return IsIn(State::Refused, assetUrl); }
    bool IsDelayed(const std::string& assetUrl) const { return IsIn(State::Delayed, assetUrl); }

private:
    static constexpr float FirstRetryDelay = 5, LongestRetryDelay = 80;  ///< seconds

    enum class State { Waiting, Downloading, Delayed, Ended, Refused };
    struct AssetRequest {
        std::string remoteUrl, localUrl;
        bool isContent = false;  ///< for people who debug
        State state = State::Waiting;
        float priority = 0;
        uint64_t order = 0;               ///< of equal priorities the oldest is first
        std::vector<AdDataPtr> elements;  ///< that wait for it
        std::vector<std::weak_ptr<AdData>> served;
        bool wasDamaged = false;
    };

    bool IsIn(State state, const std::string& assetUrl) const;
    void ProcessQueue();
    void Start(AssetRequest& request);
    void OnSucceeded(Assets::IAssetFileDownloadRequest& download);
    void OnFailed(Assets::IAssetFileDownloadRequest& download);
    void Refuse(AssetRequest& request);
    void Miss(const AssetRequest& request);
    void TryAgainLater();
    static void Deliver(const AssetRequest& request, AdData& element);
    static void Serve(AssetRequest& request, const AdDataPtr& element);

    std::unordered_map<std::string, AssetRequest> requests;  ///< all that were ever made
    std::vector<AssetRequest*> queue;                        ///< of waiting ones
    int32_t activeDownloads = 0;
    uint64_t orders = 0;
    bool isProcessing = false;
    float retryDelay = FirstRetryDelay;
    bool isRetryDue = false;
    std::shared_ptr<int> mark = std::make_shared<int>();  ///< what comes later than the end does nothing
};

}  // namespace Veltrane::CrossPromo
