#pragma once

#include "game/base/Static.h"
#include "platform/network/Session.h"

namespace Game {

/// A shared game in which everybody gets a player.
class CustomNetworkManager : public Session {
public:
    static void Describe(TypeBuilder<CustomNetworkManager>&) {}

    static inline Static<WeakRef<CustomNetworkManager>> Instance;

    Signal<Client&> NetworkManagerEvent_OnPlayerConnected;
    Signal<Client&> PlayerLeaves;  ///< he is still among the clients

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
