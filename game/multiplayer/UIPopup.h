#pragma once

#include <string>

#include "game/base/Static.h"
#include "platform/canvas/TextBox.h"

namespace Game {

/// A question or a message over everything else. Its window shows it.
class UIBaseDialog : public Component {
public:
    static void Describe(TypeBuilder<UIBaseDialog>& type);

    Ref<TextBox> _messageText;
    Vector2 _bSizeDelta;  ///< of the dialog around the message

protected:
    void Fill(const std::string& message);
    void FitMessage();  ///< makes the dialog as high as it needs
};

class UIPopup : public UIBaseDialog {
public:
    static void Describe(TypeBuilder<UIPopup>& type);

    static inline Static<WeakRef<UIPopup>> instance;  ///< the first one

    void Show(const std::string& message) { Fill(message); }
    /// Shows a translation in the window "Popup" and opens that. Without such a window, `instance` shows it.
    static void Tell(const std::string& key);

    void OnCreate() override {
        if (!*instance) instance = this;
    }
};

}  // namespace Game
