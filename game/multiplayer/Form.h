#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/Button.h"

namespace Game {

/// Lets one fill in a window's fields without the mouse: the first is chosen once the window is in front, Tab
/// leads to the next one, Enter presses the button.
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
