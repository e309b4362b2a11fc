#pragma once

#include <functional>
#include <string>

#include "game/base/Namespaces.h"
#include "platform/canvas/TextBox.h"
#include "platform/render/Scenery.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

/// Shows the player a message.
class QuestionWindow : public Veltrane::UI::HudWindow, public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<QuestionWindow>& type);
    static constexpr const char* WindowKey = "Question Window";

    Ref<TextBox> title, description, buttonText;
    Ref<SceneObject> button;

    using HudWindow::Show;
    /// Calls onButtonClicked immediately, without waiting for a click. Ignores buttonTextText: the scene
    /// defines the button's text and what it does.
    void Show(const std::string& titleText, const std::string& descriptionText,
              const std::string& buttonTextText, const std::function<void()>& onButtonClicked = {});
    /// Shows "Sorry" and the reason. `defaultReason` is the text if there is no translation for `reasonKey`.
    void Apologize(std::string_view reasonKey, std::string_view defaultReason);
    void ProcessBackRequest() override { Hide(); }
};

/// Covers the screen while something is prepared, but no longer than `hideAfter`.
class WaitingWindow : public Veltrane::UI::HudWindow {
public:
    static void Describe(TypeBuilder<WaitingWindow>& type);
    static constexpr const char* WindowKey = "Waiting Window";

    float hideAfter = 3;  ///< seconds

protected:
    void OnWillShow() override;
    void OnShown() override;
};

/// Covers the screen while a scene starts.
class LoadingWindow : public Veltrane::UI::HudWindow {
public:
    static void Describe(TypeBuilder<LoadingWindow>& type);
    static constexpr const char* WindowKey = "Loading Window";

    float hideAfter = 3;  ///< seconds

protected:
    void OnWillShow() override;
    void OnShown() override;
    void OnWillHide() override;

private:
    CoverHold cover;
};

}  // namespace Game
