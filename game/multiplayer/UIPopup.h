#pragma once

#include <string>

#include "game/base/Static.h"
#include "platform/canvas/TextBox.h"

namespace Game {

/// Base of dialogs with a message. They only fill in the message: the window that contains them has to be
/// shown.
class UIBaseDialog : public Component {
public:
    static void Describe(TypeBuilder<UIBaseDialog>& type);

    Ref<TextBox> _messageText;
    Vector2 _bSizeDelta;  ///< size of the dialog without a message

protected:
    void Fill(const std::string& message);
    void FitMessage();  ///< makes the dialog high enough for its message
};

class UIPopup : public UIBaseDialog {
public:
    static void Describe(TypeBuilder<UIPopup>& type);

    static inline Static<WeakRef<UIPopup>> instance;  ///< the UIPopup that was created first

    void Show(const std::string& message) { Fill(message); }
    /// Opens the window "Popup" and shows a translated message in it. Without such a window, `instance`
    /// shows it.
    static void Tell(const std::string& key);

    void OnCreate() override {
        if (!*instance) instance = this;
    }
};

}  // namespace Game
