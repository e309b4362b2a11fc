#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/canvas/TextBox.h"

namespace Game {

/// A message that appears for some seconds and then destroys itself.
class UIMessage : public Component {
public:
    static void Describe(TypeBuilder<UIMessage>& type);

    Ref<TextBox> messageText;

    void ShowMessage(const std::string& text);
};

/// Plays the animator's state `name` + "In", and after `seconds` the state `name` + "Out". Then the object is
/// destroyed, even if its window is hidden by then.
void ShowForAWhile(Component& news, const std::string& name, float seconds);

}  // namespace Game
