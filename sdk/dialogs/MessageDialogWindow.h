#pragma once

#include "sdk/controls/Selectable.h"
#include "sdk/dialogs/MessageDialogContent.h"
#include "sdk/localization/Label.h"
#include "sdk/ui/ModalWindow.h"

namespace Veltrane::UI {

/// Asks the player something:
///
///     auto dialog = Core::UI->GetWindow<IMessageDialogWindow>();
///     dialog->Show("quit/title", "quit/text", {"quit/stay", "quit/leave"}, [](int button) { ... });
///
/// Texts are keys of translations; a MessageDialogContent can hold literal ones, too. What GetWindow() gives
/// makes a dialog of its own for each question.
class IMessageDialogWindow : public virtual IWindow {
public:
    using PressCallback = std::function<void(int32_t buttonIndex)>;  ///< -1 for a button that there isn't

    using IUIElement::Show;
    /// Returns the key of the window that asks.
    virtual std::string Show(const MessageDialogContent& content, PressCallback dialogPressCallback) = 0;
    virtual void Show(const std::string& titleText, const std::string& messageText,
                      const std::vector<std::string>& buttonsText) = 0;
    virtual void Show(const std::string& titleText, const std::string& messageText,
                      const std::vector<std::string>& buttonsText, PressCallback dialogPressCallback) = 0;
    virtual std::string Show(const MessageDialogContent& content) = 0;
    virtual Signal<int32_t>& ButtonPressed() = 0;  ///< an answer that somebody waited for
};

/// An older name.
class IMessageDialog : public virtual IMessageDialogWindow {};

class MessageDialogWindow : public ModalWindow, public virtual IMessageDialog {
public:
    struct WindowButton {
        static void Describe(TypeBuilder<WindowButton>& type);
        Ref<Selectable> button;
        Ref<Label> label;
    };
    static void Describe(TypeBuilder<MessageDialogWindow>& type);

    // Authored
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
    void ButtonPressed(int32_t buttonIndex);  ///< the template's buttons call it with their places

private:
    MessageDialogWindow& Target();
    static void FeedContentToLabel(const Localization::LocalizedText& content, Label* label);
    void Answer(const PressCallback& callback, int32_t buttonIndex);

    PressCallback showCallback;   ///< of the present question, until it is answered
    int32_t backButtonIndex = 0;  ///< the answer that the next hide gives
    Signal<int32_t> buttonWasPressed;
};

}  // namespace Veltrane::UI
