#pragma once

#include "game/base/Namespaces.h"
#include "platform/network/Session.h"

namespace Game {

/// The session of who hosts worlds without a player of his own, see Instance.
class CustomNetManager : public Session {
public:
    static void Describe(TypeBuilder<CustomNetManager>& type);

    Ref<SceneObject> instanceTemplate;
    Signal<Client&> NetworkManagerEvent_OnPlayerConnected;  ///< never raised: nobody gets a player here

    void SendInstances();  ///< tells the master server which there are

protected:
    void OnJoin(Client&) override {}
    void OnStop() override;
};

}  // namespace Game
