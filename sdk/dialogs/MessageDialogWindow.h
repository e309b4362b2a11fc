#pragma once

#include "sdk/controls/Selectable.h"
#include "sdk/dialogs/MessageDialogContent.h"
#include "sdk/localization/Label.h"
#include "sdk/ui/ModalWindow.h"

namespace Veltrane::UI {

/// A window that asks the player a question:
///
///     auto dialog = Core::UI->GetWindow<IMessageDialogWindow>();
///     dialog->Show("quit/title", "quit/text", {"quit/stay", "quit/leave"}, [](int button) { ... });
///
/// The texts are keys of translations. A MessageDialogContent can also have literal texts. If the window is
/// set up to use a pool, each Show() opens a new copy of it, so several questions can be open.
class IMessageDialogWindow : public virtual IWindow {
public:
    /// Gets the index of the pressed button. If the dialog is hidden without a press, gets the content's
    /// `buttonToPressWhenHiding`, or -1 if the window has no such button.
    using PressCallback = std::function<void(int32_t buttonIndex)>;

    using IUIElement::Show;
    /// Returns the key of the window that shows the question.
    virtual std::string Show(const MessageDialogContent& content, PressCallback dialogPressCallback) = 0;
    virtual void Show(const std::string& titleText, const std::string& messageText,
                      const std::vector<std::string>& buttonsText) = 0;
    virtual void Show(const std::string& titleText, const std::string& messageText,
                      const std::vector<std::string>& buttonsText, PressCallback dialogPressCallback) = 0;
    virtual std::string Show(const MessageDialogContent& content) = 0;
    /// Raised after the callback, with the index of the button. Isn't raised if Show() was called with a
    /// MessageDialogContent and without a callback.
    virtual Signal<int32_t>& ButtonPressed() = 0;
};

/// The older name of IMessageDialogWindow.
class IMessageDialog : public virtual IMessageDialogWindow {};

/// The implementation of IMessageDialogWindow. It is a component of a template file (see SceneReader.h),
/// which also contains the window's labels and buttons.
class MessageDialogWindow : public ModalWindow, public virtual IMessageDialog {
public:
    struct WindowButton {
        static void Describe(TypeBuilder<WindowButton>& type);
        Ref<Selectable> button;
        Ref<Label> label;
    };
    static void Describe(TypeBuilder<MessageDialogWindow>& type);

    // The labels and buttons that the window fills. The template sets these fields.
    Ref<Label> title, message;
    std::vector<WindowButton> buttons;

    using ModalWindow::Hide;
    using ModalWindow::Show;
    std::string Show(const MessageDialogContent& content, PressCallback dialogPressCallback) override;
    void Show(const std::string& titleText, const std::string& messageText,
              const std::vector<std::string>& buttonsText) override;
    void Show(const std::string& titleText, const std::string& messageText,
              const std::vector<std::string>& buttonsText, PressCallback dialogPressCallback) override;
    std::string Show(const MessageDialogContent& content) override { return Show(content, nullptr); }
    void Show(const ShowArgs& args) override;
    void Hide(const HideArgs& args) override;

    Signal<int32_t>& ButtonPressed() override { return buttonWasPressed; }
    void ButtonPressed(int32_t buttonIndex);  ///< called by the template's buttons, with their index

private:
    /// Returns the window that is shown: this one, or, if the window uses a pool, the copy that was opened
    /// last.
    MessageDialogWindow& Target();
    static void FeedContentToLabel(const Localization::LocalizedText& content, Label* label);
    void Answer(const PressCallback& callback, int32_t buttonIndex);

    PressCallback showCallback;   ///< callback of the current question; null after the answer
    int32_t backButtonIndex = 0;  ///< index of the button that the next Hide() reports
    Signal<int32_t> buttonWasPressed;
};

}  // namespace Veltrane::UI
