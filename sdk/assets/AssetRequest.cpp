#include "sdk/assets/AssetRequest.h"

#include "sdk/assets/AssetsRequestStatusCode.h"
#include "sdk/log/Log.h"

namespace Veltrane::Assets {

void DescribeType(TypeBuilder<AssetRequestState>& type) {
    type.Row("Idle", AssetRequestState::Idle)
        .Row("Downloading", AssetRequestState::Downloading)
        .Row("Loading", AssetRequestState::Loading);
}

void AssetRequest::Finish(bool success) {
    isSuccessful = success;
    if (success) {
        Log::Info("Asset request has been completed.");
    } else if (!error.empty()) {
        Log::ErrorFormat("Asset request finished with an error: \"{0}\".", error);
    } else {
        statusCode = AssetsRequestStatusCode::UnknownError;
        error = "Unknown texture request error.";
        Log::Error("Asset request finished with an unknown error.");
    }
    End();
}

void AssetRequest::CancelDownload() {
    // End() calls listeners, which may call this function again. The request is then already cancelled.
    auto isEnding = statusCode == AssetsRequestStatusCode::ClientClosedRequest;
    if (state != AssetRequestState::Downloading || isEnding) {
        return Log::Warning("Cannot cancel request which is currently not downloading file.");
    }
    if (auto download = FileDownloadRequest.lock()) download->CancelDownload();
    isSuccessful = false;
    statusCode = AssetsRequestStatusCode::ClientClosedRequest;
    error = *AssetsRequestStatusCode::GetMessage(statusCode);
    End();
}

void AssetRequest::End() {
    SetProgress(1);
    isDone = true;
    state = AssetRequestState::Idle;
    RaiseFinished();
}

void BundleRequest::SetProgress(float value) {
    AssetRequest::SetProgress(value);
    ProgressUpdated.RaiseLogged(ListenerError, *this);
}

void TextureRequest::SetProgress(float value) {
    AssetRequest::SetProgress(value);
    ProgressUpdated.RaiseLogged(ListenerError, *this);
}

}  // namespace Veltrane::Assets
