#pragma once

#include <functional>
#include <string>

#include "game/base/Namespaces.h"
#include "platform/canvas/TextBox.h"
#include "platform/render/Scenery.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

/// Tells the player something.
class QuestionWindow : public Veltrane::UI::HudWindow, public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<QuestionWindow>& type);
    static constexpr const char* WindowKey = "Question Window";

    Ref<TextBox> title, description, buttonText;
    Ref<SceneObject> button;

    using HudWindow::Show;
    /// The callback comes at once; what the button says and does is the scene's affair.
    void Show(const std::string& titleText, const std::string& descriptionText,
              const std::string& buttonTextText, const std::function<void()>& onButtonClicked = {});
    /// "Sorry", and why: a translation's key and the text without one.
    void Apologize(std::string_view reasonKey, std::string_view defaultReason);
    void ProcessBackRequest() override { Hide(); }
};

/// Covers the screen while something is being prepared, for some seconds at most.
class WaitingWindow : public Veltrane::UI::HudWindow {
public:
    static void Describe(TypeBuilder<WaitingWindow>& type);
    static constexpr const char* WindowKey = "Waiting Window";

    float hideAfter = 3;  ///< seconds

protected:
    void OnWillShow() override;
    void OnShown() override;
};

/// Covers the start of a scene.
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
