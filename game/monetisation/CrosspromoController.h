#pragma once

#include <memory>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"
#include "sdk/crosspromo/square/EmbeddedSquare.h"

namespace Veltrane::Effects {
class Effect;
}
namespace Veltrane::UI {
class IWindow;
}

namespace Game {

/// Advertises our other games with small silent videos, in windows that have room for them.
class CrosspromoController : public Component {
public:
    static void Describe(TypeBuilder<CrosspromoController>& type);

    Ref<Veltrane::Effects::Effect> contentAnim;          ///< opens the panel that contains the video
    std::vector<std::string> boardsWithCrosspromoVideo;  ///< keys of the windows with room for a video
    Ref<Image> rawImage;

    static bool CanShowCrosspromo();
    void ClickedOnQuib();

    void OnStart() override;
    void OnDestroy() override;

private:
    using EmbeddedSquare = Veltrane::CrossPromo::EmbeddedSquare;

    static Routine Begin(CrosspromoController& self);
    static Routine WaitForAdAvailable(CrosspromoController& self);
    void HandleWindowsWillShow(const Veltrane::UI::IWindow& window);
    void Show();
    void Hide();
    void CurrentAdShown();

    std::shared_ptr<Picture> renderTexture;
    std::shared_ptr<EmbeddedSquare> currentAd;
    Routine waiting;
    ScopedConnection windows, shown;
};

}  // namespace Game
