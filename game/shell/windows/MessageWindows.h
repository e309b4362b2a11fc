#pragma once

#include <functional>
#include <string>

#include "game/base/Namespaces.h"
#include "platform/canvas/TextBox.h"
#include "platform/render/Scenery.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

/// Shows the player a message with one button. Despite its name, it asks nothing.
class QuestionWindow : public Veltrane::UI::HudWindow, public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<QuestionWindow>& type);
    static constexpr const char* WindowKey = "Question Window";

    Ref<TextBox> title, description, buttonText;
    Ref<SceneObject> button;

    using HudWindow::Show;
    /// Despite its name, onButtonClicked is called immediately, not at a click. `buttonTextText` is ignored:
    /// the scene file defines the button's text and action.
    void Show(const std::string& titleText, const std::string& descriptionText,
              const std::string& buttonTextText, const std::function<void()>& onButtonClicked = {});
    /// Shows "Sorry" and the reason. `defaultReason` is the text if there is no translation for `reasonKey`.
    void Apologize(std::string_view reasonKey, std::string_view defaultReason);
    /// `reasonKey` of the latest message, or empty if Show() was called instead of Apologize().
    const std::string& Reason() const { return reason; }
    void ProcessBackRequest() override { Hide(); }

private:
    std::string reason;
};

/// Covers the screen while the player has to wait, but no longer than `hideAfter` seconds.
class WaitingWindow : public Veltrane::UI::HudWindow {
public:
    static void Describe(TypeBuilder<WaitingWindow>& type);
    static constexpr const char* WindowKey = "Waiting Window";

    float hideAfter = 3;  ///< seconds until the window hides by itself

protected:
    void OnWillShow() override;
    void OnShown() override;
};

/// Covers the screen while a scene starts.
class LoadingWindow : public Veltrane::UI::HudWindow {
public:
    static void Describe(TypeBuilder<LoadingWindow>& type);
    static constexpr const char* WindowKey = "Loading Window";

    float hideAfter = 3;  ///< seconds until the window hides by itself

    void OnDestroy() override;

protected:
    void OnWillShow() override;
    void OnShown() override;
    void OnWillHide() override;

private:
    CoverHold cover;
};

}  // namespace Game
