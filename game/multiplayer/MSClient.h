#pragma once

#include <vector>

#include "game/multiplayer/MSManager.h"

namespace MasterServer {

/// Signs in at the master server and hears from it who else plays. It stays through loads: the link is what
/// keeps one signed in. Who was, and loses it, is signed in again as soon as the server is back.
///
///     Idle ── Connect() ─→ Pending ── 100, 101 ─→ Lobby
///      ↑───── refused ────────┴ ↑ ←─ link lost ─────┘
class MSClient : public MSManager {
public:
    enum class NetworkState { Idle, Pending, Lobby, InGame };
    static void Describe(TypeBuilder<MSClient>& type);

    static inline Game::Static<platform::WeakRef<MSClient>> Instance;

    std::string _address = "127.0.0.1";              ///< numbers only
    static inline Game::Static<std::string> server;  ///< chosen by who started the game, in place of _address
    std::string _passwordSalt;                       ///< the server's own

    // What the player typed
    static inline Game::Static<AuthRequestType> localAuthRequestType{AuthRequestType::AccountCreation};
    static inline Game::Static<std::string> localUsername, localEmail, localPassword;

    static NetworkState State() { return _state; }
    static void SetState(NetworkState value);
    static inline Game::StaticEvent<> OnStateChanged;  ///< at each setting, changed or not
    static inline Game::Static<bool> isAuthenticated{false};
    static inline Game::StaticEvent<> OnConnectionFailed;
    static inline Game::StaticEvent<uint8_t, const std::string&> OnAuthResponse;  ///< code, token
    static inline Game::Static<std::vector<InstanceInfo>> last_instances;
    static inline Game::StaticEvent<> OnInstancesAction;
    static inline Game::Static<ConnectionInfoPacket> lastConnectionInfoPacket;
    static inline Game::StaticEvent<> OnConnectionInfoAction;
    static inline Game::StaticEvent<const AccountDataResponsePacket&> OnAccountData;

    /// Connects and signs in. Does nothing while a connection stands. While one is ending, as in the handlers
    /// of its end, it connects as soon as that is over.
    void Connect();
    static void SendInstances(const std::vector<InstanceInfo>& instances);
    static int32_t Ping();  ///< ms, one way

    void Stop() override;
    void OnCreate() override;
    void OnFrame() override;

protected:
    void Subscribe() override;

private:
    void Reach();
    void SignIn(platform::Link& link);
    void End(platform::LinkEnd reason);
    void TakeAnswer(platform::Link& link, const AuthResponsePacket& packet);
    static platform::Routine ComeBack(MSClient& client);

    static inline Game::Static<NetworkState> _state{NetworkState::Idle};
    bool isReturning = false;  ///< was signed in before, and tries until there is an answer
    bool isEnding = false;     ///< the connection, or the attempt to connect
    bool connectsAgain = false;
    platform::ScopedConnection connected, disconnected;
};

}  // namespace MasterServer
