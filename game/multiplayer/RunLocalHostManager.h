#pragma once

#include "game/base/Namespaces.h"
#include "platform/network/Session.h"

namespace Game {

/// Starts the scene's session with this program as the host. A single player needs this, too.
class RunLocalHostManager : public Component {
public:
    static void Describe(TypeBuilder<RunLocalHostManager>& type);

    Ref<Session> NetworkManager;  ///< if null, the Session on this object is used

    void HostServer() {
        if (NetworkManager) NetworkManager->Host();
    }
    void OnStart() override;
};

}  // namespace Game
