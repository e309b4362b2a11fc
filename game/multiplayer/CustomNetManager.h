#pragma once

#include "game/base/Namespaces.h"
#include "platform/network/Session.h"

namespace Game {

/// The session of a program that only hosts worlds and has no player of its own. Each world is an Instance.
class CustomNetManager : public Session {
public:
    static void Describe(TypeBuilder<CustomNetManager>& type);

    Ref<SceneObject> instanceTemplate;
    Signal<Client&> NetworkManagerEvent_OnPlayerConnected;  ///< never raised: this session creates no players

    void SendInstances();  ///< tells the master server which instances this program hosts

protected:
    void OnJoin(Client&) override {}
    void OnStop() override;
};

}  // namespace Game
