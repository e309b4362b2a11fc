#pragma once

#include "game/base/Namespaces.h"
#include "platform/network/Session.h"

namespace Game {

/// Lets each client see only the objects that it owns.
class CustomInterestManagement : public Interest {
public:
    static void Describe(TypeBuilder<CustomInterestManagement>&) {}
    bool Sees(const Client&, const SceneObject&) override { return false; }
};

}  // namespace Game
