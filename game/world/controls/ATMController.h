#pragma once

#include "game/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// A cash machine.
class ATMController : public Component {
public:
    static void Describe(TypeBuilder<ATMController>&) {}

    bool isClicked = false;  ///< it has asked for the video that runs

    void OnClick() { isClicked = true; }
};

}  // namespace Game
