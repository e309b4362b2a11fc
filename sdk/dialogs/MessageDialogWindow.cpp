#include "sdk/dialogs/MessageDialogWindow.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/log/Log.h"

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

// Questions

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
    if (!dialogPressCallback) dialogPressCallback = [](int32_t) {};  // so that the answer is told of
    Show(content, std::move(dialogPressCallback));
}

std::string MessageDialogWindow::Show(const MessageDialogContent& content,
                                      PressCallback dialogPressCallback) {
    if (IsPoolOrigin()) {
        auto& instance = dynamic_cast<MessageDialogWindow&>(GetNewWindowInstance());
        return instance.Show(content, std::move(dialogPressCallback));
    }
    if (isAnswering) {
        nextQuestion = {content, std::move(dialogPressCallback)};
    } else {
        Ask(content, std::move(dialogPressCallback));
    }
    return key;
}

void MessageDialogWindow::Ask(const MessageDialogContent& content, PressCallback callback) {
    backButtonIndex = content.buttonToPressWhenHiding;
    FeedContentToLabel(content.titleContent, title);
    FeedContentToLabel(content.textContent, message);
    for (size_t i = 0; content.buttonsContent && i < buttons.size(); ++i) {
        auto isUsed = i < content.buttonsContent->size();
        if (buttons[i].button) buttons[i].button->Owner().SetActive(isUsed);
        if (isUsed) FeedContentToLabel((*content.buttonsContent)[i], buttons[i].label);
    }
    showCallback = std::move(callback);
    Show();
}

void MessageDialogWindow::FeedContentToLabel(const LocalizedText& content, Label* label) {
    if (!label) return;
    auto& entry = content.Entry();
    auto isEmpty = entry.localizedStringKey.empty() && entry.rawString.empty();
    label->Owner().SetActive(!isEmpty);
    if (isEmpty) return;
    if (entry.isValueLocalizedStringKey) {
        label->SetText(entry.localizedStringKey, content.Parameters());
    } else {
        label->SetTextDirectly(entry.rawString, content.Parameters());
    }
}

// Answers

MessageDialogWindow& MessageDialogWindow::Target() {
    auto target = dynamic_cast<MessageDialogWindow*>(GetLastWindowInstance());
    if (!target) {
        throw ArgumentError(
            "Methods of a window that uses pooling cannot be used when there are no active instances.");
    }
    return *target;
}

void MessageDialogWindow::ButtonPressed(int32_t buttonIndex) {
    Ref<MessageDialogWindow> target(&Target());
    target->Answer(std::exchange(target->showCallback, nullptr), buttonIndex);
    if (!target) return;
    if (target->IsGone()) {
        target->AskNext();  // the answer itself has hidden the dialog
    } else {
        target->Hide();
    }
}

void MessageDialogWindow::Hide(const HideArgs& args) {
    if (IsPoolOrigin()) return Target().Hide(args);
    auto callback = std::exchange(showCallback, nullptr);  // a question that follows isn't answered by this
    auto buttonIndex = backButtonIndex;
    ModalWindow::Hide(args);
    Answer(callback, buttonIndex);
    if (IsGone()) AskNext();
}

void MessageDialogWindow::Answer(const PressCallback& callback, int32_t buttonIndex) {
    if (!callback) return;
    auto isKnown = buttonIndex >= 0 && static_cast<size_t>(buttonIndex) < buttons.size();
    if (!isKnown) Log::ErrorFormat("Button index '{0}' is out of bounds.", buttonIndex);
    isAnswering = true;
    RunLogged([&] { callback(isKnown ? buttonIndex : -1); }, "Error in the answer to a dialog: ");
    RunLogged([&] { buttonWasPressed.Raise(buttonIndex); }, "Error in the answer to a dialog: ");
    isAnswering = false;
}

void MessageDialogWindow::OnHidden() {
    ModalWindow::OnHidden();
    AskNext();
}

bool MessageDialogWindow::IsGone() const {
    return IsHidden() && !IsRegisteredInShowQueue() && !IsRegisteredInHideQueue();
}

void MessageDialogWindow::AskNext() {
    if (isAnswering) return;
    if (auto next = std::exchange(nextQuestion, std::nullopt)) Ask(next->content, std::move(next->callback));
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
