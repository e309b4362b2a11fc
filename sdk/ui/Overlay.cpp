/*
 * Builds a canvas that belongs to no window, so the constructor itself calculates the safe area
 * and hands it to the stretch components in the copied template.
 */
#include "sdk/ui/Overlay.h"

#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/ui/SafeAreaStretch.h"
#include "sdk/ui/UIConfigNode.h"
#include "sdk/ui/WindowCanvas.h"

namespace Veltrane::UI {

Overlay::Overlay(std::string name, std::string_view templatePath, int order) {
    auto original = Resources::Current().LoadTemplate(templatePath);
    // Leaving before CreateInactive() means that a missing template leaves no empty canvas in the
    // scene.
    if (!original) return;
    root = World::Current().CreateInactive(std::move(name));
    root->KeepThroughLoads();
    // Without a Core configuration, a default node supplies the canvas settings.
    auto config =
        Core::Config ? Core::Config->GetConfigNode<UIConfigNode>() : std::make_shared<UIConfigNode>();
    WindowCanvas canvas(*root, config->mainCanvas, *config);
    canvas.Canvas().SetOrder(order);
    content = World::Current().Copy(*original, &canvas.WindowsRoot());
    auto fit = CalculateSafeArea(config->mainCanvas, *config);
    for (auto stretch : content->FindAllBelow<SafeAreaStretch>(true)) stretch->Apply(fit);
}

}  // namespace Veltrane::UI
