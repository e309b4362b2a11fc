/*
 * Adds a focus state to a window and lets it affect the render order. The overrides for show, hide
 * and click pass requests to the focus stack.
 */
#pragma once

#include "platform/canvas/PointerEvent.h"
#include "sdk/ui/Window.h"

namespace Veltrane::UI {

/// A window that takes the focus when it shows or is clicked.
class FocusableWindow : public Window, public virtual IFocusable, public platform::ClickHandler {
public:
    int HierarchyPower() const override { return 2; }
    int RenderLayer() const override { return 2; }
    // Decides only between windows of the same RenderLayer(), and takes effect when the render
    // queue is next updated.
    int RenderOffset() const override { return isFocused ? 1 : 0; }

    Signal<>& Focused() final { return focused; }
    Signal<>& Unfocused() final { return unfocused; }
    bool IsFocused() const final { return isFocused; }
    void Focus() override;
    void Unfocus() override;
    void OnPointerClick(platform::PointerEvent& event) override;

protected:
    void ExecuteShow(const ShowArgs& args) override;
    void ExecuteHide(const HideArgs& args) override;
    void HideSuccessful(const HideArgs& args) override;

private:
    Signal<> focused, unfocused;
    bool isFocused = false;
};

}  // namespace Veltrane::UI
