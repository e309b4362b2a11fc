#pragma once

#include <functional>

#include "game/multiplayer/UIPopup.h"
#include "platform/canvas/Button.h"

namespace Game {

/// Asks the player to confirm something. The scene defines what its button does: `onConfirm` is ignored.
class UIConfirmation : public UIBaseDialog {
public:
    static void Describe(TypeBuilder<UIConfirmation>& type);

    static inline Static<WeakRef<UIConfirmation>> Instance;

    Ref<Button> _confirmButton;

    void Show(const std::string& message, const std::function<void()>& /*onConfirm*/ = {}) { Fill(message); }
    void OnCreate() override;
};

}  // namespace Game
