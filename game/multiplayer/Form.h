#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/Button.h"

namespace Game {

/// Lets the player fill in a window's input fields with the keyboard. The first field is chosen when the
/// window gets the focus, Tab goes to the next field, and Enter presses the button `send`.
class Form : public Component {
public:
    static void Describe(TypeBuilder<Form>& type);

    Ref<Button> send;

    void OnFrame() override;
    void OnDisable() override { isInFront = false; }

private:
    void ChooseNext();
    bool isInFront = false;
};

}  // namespace Game
