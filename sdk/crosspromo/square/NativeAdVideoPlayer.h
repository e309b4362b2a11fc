#pragma once

#include "platform/canvas/Image.h"
#include "platform/canvas/PointerEvent.h"
#include "sdk/crosspromo/square/EmbeddedSquare.h"

namespace Veltrane::CrossPromo {

/// Plays the video advertisements of cross-promotion campaigns in an image on a canvas. Hides the image while
/// there are none.
class NativeAdVideoPlayer : public Component, public ClickHandler {
public:
    static void Describe(TypeBuilder<NativeAdVideoPlayer>& type);

    std::string placement;  ///< if empty, "default" is used
    int32_t renderTextureResolution = 512;
    Ref<Image> image;

    std::string Placement() const { return placement.empty() ? "default" : placement; }

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;
    void OnPointerClick(PointerEvent& event) override;

private:
    void ShowAd();

    std::shared_ptr<Picture> renderTexture;
    std::shared_ptr<EmbeddedSquare> square;  ///< null while there is no campaign to show
    ScopedConnection shown;
};

}  // namespace Veltrane::CrossPromo
