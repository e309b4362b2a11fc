#pragma once

#include "game/base/Namespaces.h"
#include "platform/network/Session.h"

namespace Game {

/// Begins the scene's session: whoever plays alone is his own host.
class RunLocalHostManager : public Component {
public:
    static void Describe(TypeBuilder<RunLocalHostManager>& type);

    Ref<Session> NetworkManager;  ///< none: the one beside this

    void HostServer() {
        if (NetworkManager) NetworkManager->Host();
    }
    void OnStart() override;
};

}  // namespace Game
