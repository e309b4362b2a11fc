#include "sdk/assets/AssetsService.h"

#include <chrono>
#include <set>

#include "platform/bundles/Bundle.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/assets/AssetFileDownloadRequest.h"
#include "sdk/assets/AssetsRequestStatusCode.h"
#include "sdk/assets/AssetsResourcesLoader.h"
#include "sdk/assets/AssetsUtility.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/log/Log.h"

// Where a configured resource is looked for, in this order:
//
//     shipped with the program → cache → path of an older cache layout (the file is moved) → server
//
// A configured resource has only one download at a time. A temporary one can have several: the last one to
// end replaces the files of the others.

namespace Veltrane::Assets {

using Utility::TargetDirectory;

namespace {

constexpr auto AlreadyDownloadingText =
    "Another request is already downloading the resource variant. Check if any request is downloading the "
    "variant before starting the download. ";

template <class Request, class Interface>
std::shared_ptr<Request> MakeRequest(std::shared_ptr<Request> request, Action<Interface&> ended,
                                     Action<Interface&> progressUpdated) {
    request->Finished.Add(std::move(ended));
    request->ProgressUpdated.Add(std::move(progressUpdated));
    return request;
}

}  // namespace

void IAssetsService::Describe(TypeBuilder<IAssetsService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/assetsServiceType",
                                      "Veltrane.Assets.AssetsService"})
        .With(ServiceInitializationConfigurationAttribute{true});
}

void AssetsService::Describe(TypeBuilder<AssetsService>& type) {
    type.With(RequiredServicesAttribute::Of<Host::IBehaviourHostService>());
}

void AssetsService::Initialize() {
    node = Core::Config->GetConfigNode<Config::AssetsConfigNode>();
    defaultVariants.clear();
    ClearCache();
}

void AssetsService::Deinitialize() {
    defaultVariants.clear();
    CancelAllDownloads();
    downloads = std::make_shared<Downloads>();  // so that a restarted service ignores the old downloads
    AssetsResourcesLoader::InterruptLoads();
    node = std::make_shared<Config::AssetsConfigNode>();
}

void AssetsService::CancelAllDownloads() {
    for (auto& [path, request] : Downloads(*downloads)) {  // a copy, as listeners may start new downloads
        if (request->State() == AssetRequestState::Downloading) request->CancelDownload();
    }
}

// Cleaning the cache at start-up

void AssetsService::ClearCache() const {
    try {
        ClearResources();
        ClearTemporaryFiles();
    } catch (const FileError& error) {  // the service starts all the same
        Log::ErrorFormat("The assets cache can't be cleaned: {0}", error.what());
    }
}

void AssetsService::ClearResources() const {
    std::set<std::string> known;
    for (auto& resource : node->resources) {
        for (auto variant : resource.GetVariants()) {
            known.insert(AssetsUtility::GetVariantCachePath(resource, *variant));
            auto older = AssetsUtility::GetFilePathInCache(variant->serverRelativePath);
            auto file = Cache::FindFile(older);
            if (file && file->metadata.fileVersion >= variant->requiredVersion) known.insert(older);
        }
    }
    std::set<std::string> kept;
    for (auto& path : Cache::GetFilesInDirectory(AssetsUtility::ResourcesRelativePath)) {
        auto file = known.contains(path) ? Cache::FindFile(path) : std::nullopt;
        if (file) {
            kept.insert(file->path);
            continue;
        }
        Cache::DeleteFile(path, true);
        Log::InfoFormat("Removed undefined assets resource from the cache: {0}", path);
    }
    Cache::DeleteLeftovers(AssetsUtility::ResourcesRelativePath, kept);
}

void AssetsService::ClearTemporaryFiles() const {
    using Days = std::chrono::duration<double, std::ratio<86400>>;  // double, so that it can't overflow
    Days retention(node->temporaryResourcesRetention);
    std::set<std::string> kept;
    for (auto& path : Cache::GetFilesInDirectory(AssetsUtility::TemporaryFilesRelativePath)) {
        auto file = Cache::FindFile(path);
        if (file && Cache::UnusedFor(*file).ticks <= retention) {
            kept.insert(file->path);
            continue;
        }
        Cache::DeleteFile(path, false);
        Log::InfoFormat("Removed unused assets temporary file from the cache: {0}", path);
    }
    Cache::DeleteLeftovers(AssetsUtility::TemporaryFilesRelativePath, kept);
}

// Configured resources

void AssetsService::AddDefaultVariant(std::string_view variantIdentifier) {
    defaultVariants.emplace_back(variantIdentifier);
}

AssetsService::Place AssetsService::Find(const ResourceName& name) const {
    auto& resource = node->FindResource(name.resource);
    auto& variant = name.variant ? resource.GetVariant(*name.variant) : resource.GetVariant(defaultVariants);
    auto label = variant.identifier.empty()
                     ? resource.identifier
                     : Format("{0}\" variant \"{1}", resource.identifier, variant.identifier);
    return {variant, AssetsUtility::GetVariantCachePath(resource, variant), label};
}

const Config::AssetsServerConfig* AssetsService::GetServerConfig(
    const Config::AssetsResourceVariant& variant) const {
    auto& own = variant.customServerConfig;
    return own && !own->url.empty() ? own.get() : node->serverConfig.get();
}

std::string AssetsService::GetServerUrl(const Config::AssetsResourceVariant& variant) const {
    auto server = GetServerConfig(variant);
    return server ? server->url : "";
}

std::string AssetsService::UrlOf(const Config::AssetsResourceVariant& variant) const {
    return AssetsUtility::CombineUri(GetServerUrl(variant), variant.serverRelativePath);
}

/// Whether the cache has an up-to-date copy of the resource. If the copy is still at the path of an older
/// cache layout, moves it to its new path.
bool AssetsService::FindOrMoveCached(const Place& place) const {
    auto required = place.variant.requiredVersion;
    if (Cache::IsCachedVersionUpToDate(place.path, required)) return true;
    auto older = AssetsUtility::GetFilePathInCache(place.variant.serverRelativePath);
    if (older == place.path || !Cache::IsCachedVersionUpToDate(older, required)) return false;
    Log::InfoFormat("Moving resource \"{0}\" to the new path...", place.label);
    try {
        Cache::MoveFile(older, place.path);
        return true;
    } catch (const FileError& error) {
        Log::Error(error.what());
        return false;
    }
}

bool AssetsService::IsDownloadingResource(const ResourceName& name) const {
    return downloads->contains(Find(name).path);
}

std::shared_ptr<IAssetRequest> AssetsService::GetCurrentDownloadRequest(const ResourceName& name) const {
    auto known = downloads->find(Find(name).path);
    return known == downloads->end() ? nullptr : known->second;
}

void AssetsService::CancelDownload(const ResourceName& name) {
    if (auto request = GetCurrentDownloadRequest(name)) return request->CancelDownload();
    if (!name.variant) {
        return Log::WarningFormat("There is no asset download request being active for the resource: {0}.",
                                  name.resource);
    }
    Log::WarningFormat(
        "There is no asset download request being active for the resource: {0} with variant {1}.",
        name.resource, *name.variant);
}

bool AssetsService::IsResourceUpToDate(const ResourceName& name) const {
    auto place = Find(name);
    return place.variant.IsShipped() ||
           Cache::IsCachedVersionUpToDate(place.path, place.variant.requiredVersion);
}

void AssetsService::DeleteCachedResource(const ResourceName& name) {
    Cache::DeleteFile(Find(name).path, true);
}

std::string AssetsService::GetCachedResourcePath(const ResourceName& name) const {
    auto path = Find(name).path;
    auto file = Cache::FindFile(path);
    return Cache::GetGlobalPath(file ? file->path : path);
}

std::function<void()> AssetsService::Register(const Place& place,
                                              const std::shared_ptr<AssetRequest>& request) {
    (*downloads)[place.path] = request;
    return [downloads = downloads, path = place.path] { downloads->erase(path); };
}

void AssetsService::DownloadResource(const ResourceName& name, ProgressCallback progressChangedTo,
                                     FileCallback succeeded, FileCallback failed) {
    auto place = Find(name);
    auto isHere = place.variant.IsShipped() || FindOrMoveCached(place);
    auto url = isHere && GetServerUrl(place.variant).empty() ? "" : UrlOf(place.variant);
    auto file = std::make_shared<AssetFileDownloadRequest>(url, place.path, place.variant.requiredVersion,
                                                           node->timeout);
    if (isHere) {
        auto cached = Cache::FindFile(place.path);
        return file->Succeed(cached ? cached->path : place.path, progressChangedTo, succeeded);
    }
    if (downloads->contains(place.path)) {
        return file->Fail(AssetsRequestStatusCode::AlreadyDownloading, AlreadyDownloadingText,
                          progressChangedTo, failed);
    }
    Log::InfoFormat("Downloading resource \"{0}\" from remote server...", place.label);
    auto request = std::make_shared<AssetRequest>();
    auto unregister = Register(place, request);
    request->SetState(AssetRequestState::Downloading);
    request->FileDownloadRequest = file;
    auto end = [request, unregister](IAssetFileDownloadRequest& ended, const FileCallback& callback) {
        unregister();
        request->SetError(ended.Error());
        request->SetStatusCode(ended.StatusCode());
        request->Finish(ended.IsSuccessful());
        if (callback) callback(ended);
    };
    file->StartDownload(
        [request, progressChangedTo](float progress) {
            request->SetProgress(progress);
            if (progressChangedTo) progressChangedTo(progress);
        },
        [end, succeeded](IAssetFileDownloadRequest& ended) { end(ended, succeeded); },
        [end, failed](IAssetFileDownloadRequest& ended) { end(ended, failed); });
}

void AssetsService::LoadResource(const std::shared_ptr<AssetRequest>& request, const Place& place) {
    auto& variant = place.variant;
    if (variant.IsShipped()) {
        if (variant.versionInStreamingAssets > variant.requiredVersion) {
            Log::WarningFormat(
                "Resource \"{0}\" version in streaming assets is higher than required. It can cause "
                "unexpected error in future updates.",
                place.label);
        }
        Log::InfoFormat("Loading resource \"{0}\" from streaming assets...", place.label);
        return AssetsResourcesLoader::LoadResourceFromFile(request, variant.streamingAssetsPath,
                                                           TargetDirectory::StreamingAssets);
    }
    if (FindOrMoveCached(place)) {
        Log::InfoFormat("Loading resource \"{0}\" from local cache...", place.label);
        return AssetsResourcesLoader::LoadResourceFromFile(request, Cache::FindFile(place.path)->path,
                                                           Cache::CacheTargetDirectory);
    }
    if (downloads->contains(place.path)) {
        request->SetStatusCode(AssetsRequestStatusCode::AlreadyDownloading);
        request->SetError(AlreadyDownloadingText);
        return request->Finish(false);
    }
    auto url = UrlOf(variant);
    Log::InfoFormat("Downloading resource \"{0}\" from remote server...", place.label);
    AssetsResourcesLoader::DownloadResourceFromRemoteAndLoad(
        request, place.path, url, variant.requiredVersion, node->timeout, Register(place, request));
}

void AssetsService::LoadTexture(const std::shared_ptr<TextureRequest>& request, const ResourceName& name) {
    LoadResource(request, Find(name));
}

void AssetsService::LoadBundle(const std::shared_ptr<BundleRequest>& request, const ResourceName& name) {
    auto place = Find(name);
    auto& bundleName = place.variant.resourceName;
    auto loaded = bundleName.empty() ? nullptr : Bundle::FindLoaded(bundleName);
    if (!loaded) return LoadResource(request, place);
    Log::InfoFormat("Loading asset bundle \"{0}\" from memory...", bundleName);
    request->SetBundle(std::move(loaded));
    request->Finish(true);
}

std::shared_ptr<ITextureRequest> AssetsService::LoadTexture(const ResourceName& name, TextureCallback ended,
                                                            TextureCallback progressUpdated) {
    auto request =
        MakeRequest(std::make_shared<TextureRequest>(), std::move(ended), std::move(progressUpdated));
    LoadTexture(request, name);
    return request;
}

std::shared_ptr<IBundleRequest> AssetsService::LoadBundle(const ResourceName& name, BundleCallback ended,
                                                          BundleCallback progressUpdated) {
    auto request =
        MakeRequest(std::make_shared<BundleRequest>(), std::move(ended), std::move(progressUpdated));
    LoadBundle(request, name);
    return request;
}

// Temporary resources

bool AssetsService::IsTemporaryResourceUpToDate(std::string_view url, uint32_t resourceVersion) const {
    auto isUpToDate = false;
    Cache::GetCachedFilePathForUrl(url, resourceVersion, isUpToDate);
    return isUpToDate;
}

void AssetsService::DeleteTemporaryResource(std::string_view url) {
    Cache::DeleteFile(AssetsUtility::GetTemporaryCachePathForUrl(url), true);
}

std::optional<std::string> AssetsService::GetCachedTemporaryResourcePath(std::string_view url) const {
    auto file = Cache::FindFile(AssetsUtility::GetTemporaryCachePathForUrl(url));
    if (!file) return std::nullopt;
    Cache::MarkUsed(file->path);
    return Cache::GetGlobalPath(file->path);
}

void AssetsService::DownloadTemporaryResource(std::string_view url, uint32_t resourceVersion,
                                              ProgressCallback progressChangedTo, FileCallback succeeded,
                                              FileCallback failed) {
    if (url.empty()) {
        Log::ErrorFormat("Invalid url `{0}`.", url);
        if (progressChangedTo) progressChangedTo(1);
        FailedProcessingAssetFileDownloadRequest request{std::string(url)};
        if (failed) failed(request);
        return;
    }
    auto path = AssetsUtility::GetTemporaryCachePathForUrl(url);
    auto request =
        std::make_shared<AssetFileDownloadRequest>(std::string(url), path, resourceVersion, node->timeout);
    auto isUpToDate = false;
    auto cachedFile = Cache::GetCachedFilePathForUrl(url, resourceVersion, isUpToDate);
    if (isUpToDate) {
        Cache::MarkUsed(cachedFile);
        return request->Succeed(cachedFile, progressChangedTo, succeeded);
    }
    Log::InfoFormat("Downloading resource \"{0}\" from remote server...", url);
    request->StartDownload(std::move(progressChangedTo), std::move(succeeded), std::move(failed));
}

void AssetsService::LoadTemporary(const std::shared_ptr<AssetRequest>& request, std::string_view url,
                                  uint32_t version) {
    auto isUpToDate = false;
    auto cachedFile = Cache::GetCachedFilePathForUrl(url, version, isUpToDate);
    if (isUpToDate) {
        Cache::MarkUsed(cachedFile);
        Log::InfoFormat("Will load resource '{0}' from local cache under path '{1}'.", url, cachedFile);
        return AssetsResourcesLoader::LoadResourceFromFile(request, cachedFile, Cache::CacheTargetDirectory);
    }
    Log::InfoFormat("Will download resource '{0}' from remote server.", url);
    AssetsResourcesLoader::DownloadResourceFromRemoteAndLoad(
        request, AssetsUtility::GetTemporaryCachePathForUrl(url), std::string(url), version, node->timeout);
}

std::shared_ptr<ITextureRequest> AssetsService::LoadTemporaryTexture(std::string_view url,
                                                                     uint32_t resourceVersion,
                                                                     TextureCallback ended,
                                                                     TextureCallback progressUpdated) {
    return LoadTemporaryTexture(url, resourceVersion, TextureLoadArgs(), std::move(ended),
                                std::move(progressUpdated));
}

std::shared_ptr<ITextureRequest> AssetsService::LoadTemporaryTexture(std::string_view url,
                                                                     uint32_t resourceVersion,
                                                                     const ITextureLoadArgs& args,
                                                                     TextureCallback ended,
                                                                     TextureCallback progressUpdated) {
    auto request =
        MakeRequest(std::make_shared<TextureRequest>(args), std::move(ended), std::move(progressUpdated));
    LoadTemporary(request, url, resourceVersion);
    return request;
}

std::shared_ptr<IBundleRequest> AssetsService::LoadTemporaryBundle(std::string_view url,
                                                                   uint32_t resourceVersion,
                                                                   BundleCallback ended,
                                                                   BundleCallback progressUpdated) {
    auto request =
        MakeRequest(std::make_shared<BundleRequest>(), std::move(ended), std::move(progressUpdated));
    LoadTemporary(request, url, resourceVersion);
    return request;
}

void RegisterAssetsService(TypeRegistry& types) {
    types.AddInterface<IAssetsService, ICoreService>("Veltrane.Assets.IAssetsService");
    types.Add<AssetsService, CoreService, IAssetsService>("Veltrane.Assets.AssetsService");
}

}  // namespace Veltrane::Assets
