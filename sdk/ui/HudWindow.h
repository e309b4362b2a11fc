#pragma once

#include "sdk/ui/Window.h"

namespace Veltrane::UI {

/// An overlay beside the other windows: never focused, shown and hidden at once unless told to queue.
class HudWindow : public Window {
public:
    enum class HudLayer : int32_t { Default = 0, OverStandard = 1, OverModal = 2 };

    // Authored
    HudLayer hudLayer = HudLayer::Default;
    int renderOffset = 0;
    bool useQueue = false;
    static void Describe(TypeBuilder<HudWindow>& type);

    int RenderLayer() const override { return 2 * static_cast<int>(hudLayer) + 1; }
    int RenderOffset() const override { return renderOffset; }

    using Window::Disable;
    using Window::Enable;
    using Window::Hide;
    using Window::Show;
    void Show(const ShowArgs& args) override;
    void Hide(const HideArgs& args) override;
    void Disable(const DisableArgs& args) override;

protected:
    /// Over modal ones it stays usable.
    bool IsLocked() const override { return hudLayer != HudLayer::OverModal && Window::IsLocked(); }
};

void DescribeType(TypeBuilder<HudWindow::HudLayer>& type);

}  // namespace Veltrane::UI
