#pragma once

#include "sdk/ui/Window.h"

namespace Veltrane::UI {

/// A window for what stays on the screen during the game, for example controls. It never gets the focus. It
/// shows and hides at once, without waiting in the queue, unless `useQueue` is set.
class HudWindow : public Window {
public:
    /// The windows above which this window is drawn. In the default layer, it is drawn below standard and
    /// modal windows.
    enum class HudLayer : int32_t { Default = 0, OverStandard = 1, OverModal = 2 };

    // Set in the template
    HudLayer hudLayer = HudLayer::Default;
    int renderOffset = 0;  ///< in the same layer, a higher value is drawn above a lower one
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
    /// Modal windows don't disable windows in the layer OverModal.
    bool IsLocked() const override { return hudLayer != HudLayer::OverModal && Window::IsLocked(); }
};

void DescribeType(TypeBuilder<HudWindow::HudLayer>& type);

}  // namespace Veltrane::UI
