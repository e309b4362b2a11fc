#include "sdk/crosspromo/AssetsDownloadManager.h"

#include "platform/core/MainThread.h"
#include "sdk/assets/IAssetsService.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/NetworkHandler.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo {

/// Writes the path of the downloaded file into all assets of the advertisement that have the file's address.
/// Checks all creatives, because the current one may have changed since the request.
void AssetsDownloadManager::Deliver(const AssetRequest& request, AdData& element) {
    for (auto& content : element.contents) {
        for (auto [key, asset] : content.Assets) {
            if (asset && asset->RemoteUri == request.remoteUrl) asset->LocalUri = request.localUrl;
        }
    }
}

void AssetsDownloadManager::Supply(AssetRequest& request, const AdDataPtr& element) {
    Deliver(request, *element);
    request.supplied.push_back(element);
}

void AssetsDownloadManager::Discard(const std::string& localPath, bool mayBeIntact) {
    auto found = std::ranges::find_if(requests, [&](auto& entry) {
        return entry.second.state == State::Ended && entry.second.localUrl == localPath;
    });
    if (found == requests.end()) return;
    if (NetworkHandler::Offline() || NetworkHandler::IsNetworkNotReachable())
        return;  // without a connection, a page can fail to load although its file is undamaged
    auto& request = found->second;
    if (request.wasDamaged && mayBeIntact) return;
    Log::WarningFormat("[CP] The file of {0} can't be read.", request.remoteUrl);
    request.localUrl.clear();
    for (auto& element : std::exchange(request.supplied, {})) {
        auto living = element.lock();
        if (!living) continue;
        Deliver(request, *living);
        request.elements.push_back(living);
    }
    if (auto assets = Core::GetService<Assets::IAssetsService>())
        assets->DeleteTemporaryResource(request.remoteUrl);
    if (std::exchange(request.wasDamaged, true)) return Refuse(request);
    request.state = State::Waiting;
    queue.push_back(&request);
    ProcessQueue();
}

void AssetsDownloadManager::QueueAssetDownload(const std::string& remoteUrl, bool isContent,
                                               AdDataPtr element, int32_t priority) {
    auto [entry, isNew] = requests.try_emplace(remoteUrl);
    auto& request = entry->second;
    if (isNew) {
        request.remoteUrl = remoteUrl;
        request.isContent = isContent;
        request.priority = static_cast<float>(priority);
        request.order = ++orders;
        queue.push_back(&request);
    } else if (request.state == State::Ended) {
        return Supply(request, element);
    } else if (request.state == State::Waiting) {
        if (!IsQueued(remoteUrl)) queue.push_back(&request);  // StopAllDownloads() may have removed it
        request.priority = std::min(request.priority, static_cast<float>(priority)) / 2;
    }
    auto& elements = request.elements;
    if (std::ranges::find(elements, element) == elements.end()) elements.push_back(std::move(element));
    ProcessQueue();
}

bool AssetsDownloadManager::IsQueued(std::string_view assetUrl) const {
    return std::ranges::any_of(queue, [&](auto request) { return request->remoteUrl == assetUrl; });
}

bool AssetsDownloadManager::IsIn(State state, const std::string& assetUrl) const {
    auto found = requests.find(assetUrl);
    return found != requests.end() && found->second.state == state;
}

void AssetsDownloadManager::StopAllDownloads() {
    queue.clear();
    for (auto& [url, request] : requests) {
        if (request.state == State::Delayed) request.state = State::Waiting;
    }
}

/// Starts downloads from the queue, as many as may run at the same time. If a file is cached, Start() calls
/// OnSucceeded() at once, which calls this function again. Because of `isProcessing`, this second call
/// returns immediately: the loop of the first call starts the remaining downloads.
void AssetsDownloadManager::ProcessQueue() {
    if (isProcessing || !Core::GetService<Assets::IAssetsService>()) return;
    isProcessing = true;
    while (activeDownloads < MaximumActiveDownloads && !queue.empty()) {
        auto next = std::ranges::min_element(
            queue, {}, [](auto request) { return std::pair(request->priority, request->order); });
        auto& request = **next;
        queue.erase(next);
        Start(request);
    }
    isProcessing = false;
}

void AssetsDownloadManager::Start(AssetRequest& request) {
    constexpr uint32_t Version = 1;  // never changes, so files from earlier runs are taken from the cache
    ++activeDownloads;
    request.state = State::Downloading;
    auto whileLiving = [this, alive = std::weak_ptr(lifetime)](auto step) {
        return [this, alive, step](Assets::IAssetFileDownloadRequest& download) {
            if (!alive.expired()) (this->*step)(download);
        };
    };
    Core::GetService<Assets::IAssetsService>()->DownloadTemporaryResource(
        request.remoteUrl, Version, {}, whileLiving(&AssetsDownloadManager::OnSucceeded),
        whileLiving(&AssetsDownloadManager::OnFailed));
}

void AssetsDownloadManager::OnSucceeded(Assets::IAssetFileDownloadRequest& download) {
    auto url = download.FileUrl(), path = download.DestinationPath();
    Log::InfoFormat("[CP] Received asset {0} {1}", url, path);
    --activeDownloads;
    retryDelay = FirstRetryDelay;
    if (auto found = requests.find(url); found != requests.end()) {
        auto& request = found->second;
        request.state = State::Ended;
        request.localUrl = path;
        for (auto& element : std::exchange(request.elements, {})) Supply(request, element);
    } else {
        Log::WarningFormat("[CP] Could not find matching request for url {0}", url);
    }
    ProcessQueue();
}

void AssetsDownloadManager::OnFailed(Assets::IAssetFileDownloadRequest& download) {
    auto url = download.FileUrl();
    --activeDownloads;
    auto found = requests.find(url);
    if (found == requests.end()) return ProcessQueue();
    auto& request = found->second;
    if (download.MayWorkLater()) {
        request.state = State::Delayed;
        TryAgainLater();
        // Without a connection, the other downloads would fail too, so they wait for the next attempt. With a
        // connection, they go on, because only this file's server may be down.
        if (NetworkHandler::Offline() || NetworkHandler::IsNetworkNotReachable()) return;
    } else {
        Log::ErrorFormat("[CP] Could not download asset {0} with error {1} status code {2}", url,
                         download.Error(), download.StatusCode());
        return Refuse(request);
    }
    ReportFailure(request);
}

void AssetsDownloadManager::Refuse(AssetRequest& request) {
    request.state = State::Refused;
    request.elements.clear();
    ReportFailure(request);
}

void AssetsDownloadManager::ReportFailure(const AssetRequest& request) {
    DownloadFailed.RaiseLogged("Error after a missing file: ", request.remoteUrl);
    ProcessQueue();
}

/// Schedules one new attempt for all delayed downloads, unless it is already scheduled. The attempt also
/// starts the downloads that wait in the queue.
void AssetsDownloadManager::TryAgainLater() {
    if (std::exchange(isRetryDue, true)) return;
    MainThread::Current().PostAfter(retryDelay, [this, alive = std::weak_ptr(lifetime)] {
        if (alive.expired()) return;
        isRetryDue = false;
        for (auto& [url, request] : requests) {
            if (request.state != State::Delayed) continue;
            request.state = State::Waiting;
            queue.push_back(&request);
        }
        ProcessQueue();
    });
    retryDelay = std::min(retryDelay * 2, LongestRetryDelay);
}

}  // namespace Veltrane::CrossPromo
