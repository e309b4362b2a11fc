#pragma once

#include "game/base/Static.h"
#include "platform/network/Session.h"

namespace Game {

/// The session of a shared game in which everybody gets a player, the host as well.
class CustomNetworkManager : public Session {
public:
    static void Describe(TypeBuilder<CustomNetworkManager>&) {}

    static inline Static<WeakRef<CustomNetworkManager>> Instance;

    Signal<Client&> NetworkManagerEvent_OnPlayerConnected;
    Signal<Client&> PlayerLeaves;  ///< raised before the client is removed from Clients()

    void OnCreate() override {
        Instance = this;
        Session::OnCreate();
    }

protected:
    void OnJoin(Client& client) override {
        Session::OnJoin(client);
        NetworkManagerEvent_OnPlayerConnected.Raise(client);
    }
    void OnLeave(Client& client) override { PlayerLeaves.Raise(client); }
};

}  // namespace Game
