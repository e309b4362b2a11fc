#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/canvas/TextBox.h"

namespace Game {

/// News that come, stay for a while and go by themselves.
class UIMessage : public Component {
public:
    static void Describe(TypeBuilder<UIMessage>& type);

    Ref<TextBox> messageText;

    void ShowMessage(const std::string& text);
};

/// It comes by the animator's state of this name with "In", and goes by the one with "Out".
void ShowForAWhile(Component& news, const std::string& name, float seconds);

}  // namespace Game
