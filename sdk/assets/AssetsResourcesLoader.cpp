#include "sdk/assets/AssetsResourcesLoader.h"

#include <fstream>

#include "platform/bundles/Bundle.h"
#include "platform/pictures/Picture.h"
#include "sdk/assets/AssetFileDownloadRequest.h"
#include "sdk/assets/AssetsRequestStatusCode.h"
#include "sdk/assets/Cache.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/json/Exceptions.h"
#include "sdk/log/Log.h"

namespace Veltrane::Assets {

using Status = AssetsRequestStatusCode;

namespace {

std::vector<std::weak_ptr<BundleRequest>> loadingBundles;

/// Deletes a cached file with the wrong content, for example the login page of a public network. Otherwise it
/// would be loaded again and again. A file that can't be opened is kept, because its content may be right.
void DropDamaged(const std::string& path, Utility::TargetDirectory targetDirectory) {
    if (targetDirectory != Cache::CacheTargetDirectory || !std::ifstream(path)) return;
    Utility::FileUtility::DeleteFile(path, Utility::TargetDirectory::Global);
}

void FinishBundle(BundleRequest& request, std::shared_ptr<Bundle> bundle) {
    auto isLoaded = bundle != nullptr;
    request.SetBundle(std::move(bundle));
    request.SetStatusCode(isLoaded ? Status::Success : Status::ResourceLoadFailed);
    if (!isLoaded) {
        request.SetError(
            "Requested asset bundle cannot be loaded. Make sure it has not been loaded already.");
    }
    request.Finish(isLoaded);
}

Routine ReportProgress(std::shared_ptr<BundleRequest> request, Bundle::Progress progress) {
    while (!request->IsDone()) {
        request->SetProgress(*progress);
        co_yield NextFrame();
    }
}

void LoadBundle(const std::shared_ptr<BundleRequest>& request, const std::string& path,
                Utility::TargetDirectory targetDirectory) {
    std::erase_if(loadingBundles, [](auto& other) { return other.expired() || other.lock()->IsDone(); });
    loadingBundles.push_back(request);
    auto progress = std::make_shared<std::atomic<float>>(0.0f);
    auto load = Bundle::Load(path, progress);
    load.WhenDone([request, load, path, targetDirectory] {
        if (request->IsDone()) return;  // InterruptLoads() has ended the request
        std::shared_ptr<Bundle> bundle;
        try {
            bundle = load.Result();
        } catch (const FormatError& error) {
            Log::Error(error.what());
            DropDamaged(path, targetDirectory);
        } catch (const std::exception& error) {
            Log::Error(error.what());
        }
        FinishBundle(*request, std::move(bundle));
    });
    if (Core::BehaviourHost) Core::BehaviourHost->StartRoutine(ReportProgress(request, progress));
}

void FinishTexture(TextureRequest& request, const std::string& path,
                   Utility::TargetDirectory targetDirectory) {
    auto texture = AssetsResourcesLoader::LoadTexture(path, request.TextureLoadArgs());
    auto isLoaded = texture != nullptr;
    request.SetLoadedTexture(std::move(texture));
    request.SetStatusCode(isLoaded ? Status::Success : Status::ResourceLoadFailed);
    if (isLoaded) {
        Log::InfoFormat("Loaded Texture from path {0}.", path);
    } else {
        DropDamaged(path, targetDirectory);
        request.SetError("Requested texture cannot be loaded. Make sure it is encoded as jpg or png.");
    }
    request.Finish(isLoaded);
}

}  // namespace

void AssetsResourcesLoader::LoadResourceFromFile(const std::shared_ptr<AssetRequest>& request,
                                                 std::string_view relativePath,
                                                 Utility::TargetDirectory targetDirectory) {
    request->SetState(AssetRequestState::Loading);
    auto path = Utility::FileUtility::GetGlobalPathToFile(relativePath, targetDirectory);
    if (auto bundle = std::dynamic_pointer_cast<BundleRequest>(request))
        return LoadBundle(bundle, path, targetDirectory);
    if (auto texture = std::dynamic_pointer_cast<TextureRequest>(request)) {
        return FinishTexture(*texture, path, targetDirectory);
    }
    request->SetState(AssetRequestState::Idle);
    Exceptions::Throw(ArgumentError("Unsupported AssetRequest type: AssetRequest."));
}

void AssetsResourcesLoader::DownloadResourceFromRemoteAndLoad(const std::shared_ptr<AssetRequest>& request,
                                                              std::string relativeSavePath, std::string url,
                                                              uint32_t version, int32_t timeout,
                                                              std::function<void()> ended) {
    request->SetState(AssetRequestState::Downloading);
    auto download = std::make_shared<AssetFileDownloadRequest>(std::move(url), std::move(relativeSavePath),
                                                               version, timeout);
    request->FileDownloadRequest = download;
    download->StartDownload([request](float progress) { request->SetProgress(progress); },
                            [request, ended](IAssetFileDownloadRequest& file) {
                                if (ended) ended();
                                LoadResourceFromFile(request, file.DownloadedFileLocation(),
                                                     Utility::TargetDirectory::PersistentDataPath);
                            },
                            [request, ended](IAssetFileDownloadRequest& file) {
                                if (ended) ended();
                                request->SetError(file.Error());
                                request->SetStatusCode(file.StatusCode());
                                request->SetState(AssetRequestState::Idle);
                                request->Finish(false);
                            });
}

std::shared_ptr<Picture> AssetsResourcesLoader::LoadTexture(const std::string& texturePath,
                                                            const ITextureLoadArgs& args) {
    std::optional<Bytes> file;
    try {
        file = Utility::FileUtility::ReadBinaryFile(texturePath, Utility::TargetDirectory::Global);
    } catch (const FileError& error) {
        Log::Error(error.what());
    }
    if (!file) {
        Log::WarningFormat("Resource \"{0}\" is read as null, please check if file exist.", texturePath);
        return nullptr;
    }
    if (args.Format() != TextureLoadArgs::DefaultFormat) {
        Log::WarningFormat(
            "Current platform does not support this format {0}. The texture will be decompressed.",
            args.Format());
    }
    return Picture::Decode(*file);
}

void AssetsResourcesLoader::InterruptLoads() {
    for (auto& loading : std::exchange(loadingBundles, {})) {
        auto request = loading.lock();
        if (request && !request->IsDone()) request->Finish(false);
    }
}

}  // namespace Veltrane::Assets
