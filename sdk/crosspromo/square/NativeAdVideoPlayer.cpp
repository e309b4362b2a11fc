/*
 * Looks for an available campaign on each frame while it has no square, and plays it into a
 * picture shown by the image. The square's hide handler clears the pointer, which makes OnFrame()
 * search again.
 */
#include "sdk/crosspromo/square/NativeAdVideoPlayer.h"

#include "sdk/core/Core.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo {

void NativeAdVideoPlayer::Describe(TypeBuilder<NativeAdVideoPlayer>& type) {
    type.Field<&NativeAdVideoPlayer::placement>()
        .Field<&NativeAdVideoPlayer::renderTextureResolution>()
        .Field<&NativeAdVideoPlayer::image>();
}

void NativeAdVideoPlayer::OnCreate() {
    renderTexture = std::make_shared<Picture>(renderTextureResolution, renderTextureResolution);
    if (!image) return;
    image->SetPicture(renderTexture);
    // Stays disabled until the first video has started.
    image->SetEnabled(false);
}

void NativeAdVideoPlayer::OnFrame() {
    if (square) return;
    auto service = Core::GetService<CrossPromoService>();
    if (service && service->IsAdAvailable<EmbeddedSquare>(Placement())) ShowAd();
}

void NativeAdVideoPlayer::ShowAd() {
    Log::Info("[CP] Show Ad");
    // Relies on OnFrame() having checked the service. The ad can still be null, in which case the
    // next frame tries again.
    square = Core::GetService<CrossPromoService>()->GetAd<EmbeddedSquare>(Placement());
    if (!square) return;
    shown = square->Shown.Add([this] {
        // Shown is raised for each video, but the image needs enabling only once per square.
        shown.Disconnect();
        if (image) image->SetEnabled(true);
    });
    square->Show(renderTexture, &Owner(), [this](EmbeddedSquare&) {
        square = nullptr;
        if (image) image->SetEnabled(false);
    });
}

void NativeAdVideoPlayer::OnPointerClick(PointerEvent&) {
    Log::Info("[CP] Clicked an ad");
    if (square) square->Click();
}

void NativeAdVideoPlayer::OnDestroy() {
    shown.Disconnect();
    // Hidden while this component still exists, because the square's handler uses it.
    if (auto last = std::exchange(square, nullptr)) last->Hide();
    if (image) image->SetPicture(nullptr);
}

void RegisterNativeAdVideoPlayer(TypeRegistry& types) {
    AddComponent<NativeAdVideoPlayer>(types, "Veltrane.CrossPromo.NativeAdVideoPlayer");
}

}  // namespace Veltrane::CrossPromo
