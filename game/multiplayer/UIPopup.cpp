#include "game/multiplayer/UIPopup.h"

#include "game/base/Show.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/TypeSource.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

void UIBaseDialog::Describe(TypeBuilder<UIBaseDialog>& type) {
    type.Field<&UIBaseDialog::_messageText>().Field<&UIBaseDialog::_bSizeDelta>();
}

void UIBaseDialog::Fill(const std::string& message) {
    ShowText(_messageText, message);
    FitMessage();
}

void UIBaseDialog::FitMessage() {
    if (!_messageText) return;
    auto dialog = _messageText->Owner().Parent()->Find<Rectangle>();
    if (dialog) dialog->SetSize({_bSizeDelta.x, _bSizeDelta.y + _messageText->PreferredHeight()});
}

void UIPopup::Describe(TypeBuilder<UIPopup>& type) { type.Method("Show", &UIPopup::Show); }

void UIPopup::Tell(const std::string& key) {
    auto window = Core::UI ? Core::UI->ShowWindow("Popup") : nullptr;
    // A window that was never shown has not created its popup yet, so `instance` doesn't know it.
    auto popup = window ? window->Find<UIPopup>() : instance->Get();
    if (!popup) return;
    ShowTranslation(popup->_messageText, key);
    popup->FitMessage();
}

void RegisterUIPopup(TypeRegistry& types) {
    AddComponent<UIBaseDialog>(types, "Game.UIBaseDialog");
    AddComponent<UIPopup, UIBaseDialog>(types, "Game.UIPopup");
}

}  // namespace Game
