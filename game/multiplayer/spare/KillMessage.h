#pragma once

#include <string>

#include "game/world/people/AttackType.h"
#include "platform/canvas/TextBox.h"

namespace Game {

/// Shows for some seconds who has killed whom, and how.
class KillMessage : public Component {
public:
    static void Describe(TypeBuilder<KillMessage>& type);

    Ref<TextBox> killMessageText;

    void ShowKillMessage(const std::string& killer, const std::string& victim, AttackType attack);
};

}  // namespace Game
