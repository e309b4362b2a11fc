#pragma once

#include <functional>
#include <string>

#include "game/base/Static.h"
#include "platform/canvas/Button.h"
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

/// Asks before something is done. What its key does is up to the scene.
class UIConfirmation : public UIBaseDialog {
public:
    static void Describe(TypeBuilder<UIConfirmation>& type);

    static inline Static<WeakRef<UIConfirmation>> Instance;

    Ref<Button> _confirmButton;

    void Show(const std::string& message, const std::function<void()>& /*onConfirm*/ = {}) { Fill(message); }
    void OnCreate() override;
};

class UIPopup : public UIBaseDialog {
public:
    static void Describe(TypeBuilder<UIPopup>&) {}

    static inline Static<WeakRef<UIPopup>> instance;  ///< the first one

    void Show(const std::string& message) { Fill(message); }
    static void Tell(const std::string& key);  ///< fills it with a translation, and opens its window

    void OnCreate() override {
        if (!*instance) instance = this;
    }
};

}  // namespace Game
