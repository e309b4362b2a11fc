#include "sdk/dialogs/MessageDialogWindow.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"
#include "sdk/ui/IUIService.h"
#include "sdk/ui/PredefinedWindows.h"

namespace Veltrane::UI {

using Localization::LocalizedText;

void MessageDialogWindow::WindowButton::Describe(TypeBuilder<WindowButton>& type) {
    type.Field<&WindowButton::button>().Field<&WindowButton::label>();
}

void MessageDialogWindow::Describe(TypeBuilder<MessageDialogWindow>& type) {
    type.Field<&MessageDialogWindow::title>()
        .Field<&MessageDialogWindow::message>()
        .Field<&MessageDialogWindow::buttons>()
        .Method("ButtonPressed",
                static_cast<void (MessageDialogWindow::*)(int32_t)>(&MessageDialogWindow::ButtonPressed))
        .FormerlyKnownAs("Veltrane.UI.DefinedWindows.MessageDialogWindow");
}

// Showing a question

void MessageDialogWindow::Show(const std::string& titleText, const std::string& messageText,
                               const std::vector<std::string>& buttonsText) {
    Show(titleText, messageText, buttonsText, [](int32_t) {});
}

void MessageDialogWindow::Show(const std::string& titleText, const std::string& messageText,
                               const std::vector<std::string>& buttonsText,
                               PressCallback dialogPressCallback) {
    MessageDialogContent content;
    content.titleContent = LocalizedText(titleText);
    content.textContent = LocalizedText(messageText);
    content.buttonsContent.emplace(buttonsText.begin(), buttonsText.end());
    // Replace a missing callback by an empty one, because ButtonPressed() is only raised if there is a
    // callback.
    if (!dialogPressCallback) dialogPressCallback = [](int32_t) {};
    Show(content, std::move(dialogPressCallback));
}

std::string MessageDialogWindow::Show(const MessageDialogContent& content,
                                      PressCallback dialogPressCallback) {
    if (IsPoolOrigin()) {
        auto& instance = dynamic_cast<MessageDialogWindow&>(GetNewWindowInstance());
        return instance.Show(content, std::move(dialogPressCallback));
    }
    backButtonIndex = content.buttonToPressWhenHiding;
    FeedContentToLabel(content.titleContent, title);
    FeedContentToLabel(content.textContent, message);
    for (size_t i = 0; content.buttonsContent && i < buttons.size(); ++i) {
        auto isUsed = i < content.buttonsContent->size();
        if (buttons[i].button) buttons[i].button->Owner().SetActive(isUsed);
        if (isUsed) FeedContentToLabel((*content.buttonsContent)[i], buttons[i].label);
    }
    showCallback = std::move(dialogPressCallback);
    Show();
    return key;
}

/// The queue of windows skips a show and a hide that cancel each other, unless MustRun is set. A question
/// must not be skipped, because its caller waits for the answer.
void MessageDialogWindow::Show(const ShowArgs& args) {
    args->MustRun = true;
    ModalWindow::Show(args);
}

void MessageDialogWindow::FeedContentToLabel(const LocalizedText& content, Label* label) {
    if (!label) return;
    auto& entry = content.Entry();
    auto isEmpty = entry.localizedStringKey.empty() && entry.rawString.empty();
    label->Owner().SetActive(!isEmpty);
    if (isEmpty) return;
    label->ReplaceParameters({});  // the previous question may have had more parameters
    if (entry.isValueLocalizedStringKey) {
        label->SetText(entry.localizedStringKey, content.Parameters());
    } else {
        label->SetTextDirectly(entry.rawString, content.Parameters());
    }
}

// Hiding the window and reporting the answer

MessageDialogWindow& MessageDialogWindow::Target() {
    auto target = dynamic_cast<MessageDialogWindow*>(GetLastWindowInstance());
    if (!target) {
        throw ArgumentError(
            "Methods of a window that uses pooling cannot be used when there are no active instances.");
    }
    return *target;
}

void MessageDialogWindow::ButtonPressed(int32_t buttonIndex) {
    auto& target = Target();
    target.backButtonIndex = buttonIndex;
    target.Hide();
}

/// Begins to hide the window before it reports the answer. So if the callback shows the next question, this
/// hide neither closes nor answers that question.
void MessageDialogWindow::Hide(const HideArgs& args) {
    if (IsPoolOrigin()) return Target().Hide(args);
    Ref<MessageDialogWindow> held(this);
    auto callback = std::exchange(showCallback, nullptr);
    auto buttonIndex = backButtonIndex;
    args->MustRun = true;
    ModalWindow::Hide(args);
    if (callback) Answer(callback, buttonIndex);
}

void MessageDialogWindow::Answer(const PressCallback& callback, int32_t buttonIndex) {
    auto isKnown = buttonIndex >= 0 && static_cast<size_t>(buttonIndex) < buttons.size();
    if (!isKnown) Log::ErrorFormat("Button index '{0}' is out of bounds.", buttonIndex);
    RunLogged([&] { callback(isKnown ? buttonIndex : -1); }, "Error in the answer to a dialog: ");
    RunLogged([&] { buttonWasPressed.Raise(buttonIndex); }, "Error in the answer to a dialog: ");
}

// Deprecated functions that return the dialog window

IMessageDialogWindow* PredefinedWindows::MessageDialogWindow() const {
    return Core::UI ? Core::UI->GetWindow<IMessageDialogWindow>() : nullptr;
}

IMessageDialog* PredefinedWindows::MessageDialog() const {
    return Core::UI ? dynamic_cast<IMessageDialog*>(Core::UI->GetWindow<IMessageDialogWindow>()) : nullptr;
}

void RegisterMessageDialogWindow(TypeRegistry& types) {
    types.AddInterface<IMessageDialogWindow, IWindow>("Veltrane.UI.PredefinedWindows.IMessageDialogWindow");
    types.AddInterface<IMessageDialog, IMessageDialogWindow>("Veltrane.UI.PredefinedWindows.IMessageDialog");
    types.Add<MessageDialogWindow::WindowButton>(
        "Veltrane.UI.PredefinedWindows.MessageDialogWindow.WindowButton");
    AddComponent<MessageDialogWindow, ModalWindow, IMessageDialog>(
        types, "Veltrane.UI.PredefinedWindows.MessageDialogWindow");
}

}  // namespace Veltrane::UI
