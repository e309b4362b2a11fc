#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/Button.h"

namespace Game {

/// Lets the player fill in a window's input fields with the keyboard. When the window gets the focus, he
/// types into the selected field, or the first one if none is selected. Tab goes to the next field. Enter in
/// a field presses the button `send`, which may show this with an EnterMark.
class Form : public Component {
public:
    static void Describe(TypeBuilder<Form>& type);

    Ref<Button> send;

    void OnFrame() override;
    void OnDisable() override { isInFront = false; }

private:
    void Choose(size_t step);
    bool isInFront = false;
};

}  // namespace Game
