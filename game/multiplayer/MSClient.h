#pragma once

#include <vector>

#include "game/multiplayer/MSManager.h"

namespace MasterServer {

/// The game's client for the master server. It signs the player in, and gets the list of islands that he
/// can visit. The player is signed in as long as the connection exists, so this object stays when another
/// scene is loaded. After a lost connection it connects and signs in again by itself.
///
///     Idle ── Connect() ─→ Pending ── accepted ─→ Lobby
///      ↑───── refused ────────┴ ↑ ←─ link lost ─────┘
class MSClient : public MSManager {
public:
    enum class NetworkState { Idle, Pending, Lobby, InGame };
    static void Describe(TypeBuilder<MSClient>& type);

    static inline Game::Static<platform::WeakRef<MSClient>> Instance;

    std::string _address = "127.0.0.1";  ///< IP address of the master server; names aren't supported
    /// If not empty, this address is used instead of _address. Set by the option --server.
    static inline Game::Static<std::string> server;
    std::string _passwordSalt;  ///< salt for hashing the password; if empty, Tools::Salt is used

    // Entered by the player, see UIAuth
    static inline Game::Static<AuthRequestType> localAuthRequestType{AuthRequestType::AccountCreation};
    static inline Game::Static<std::string> localUsername, localEmail, localPassword;

    static NetworkState State() { return _state; }
    static void SetState(NetworkState value);
    static inline Game::StaticEvent<> OnStateChanged;  ///< raised by SetState(), even if nothing has changed
    static inline Game::Static<bool> isAuthenticated{false};
    static inline Game::StaticEvent<> OnConnectionFailed;
    /// Passes the AuthCode and the token from the server's answer.
    static inline Game::StaticEvent<uint8_t, const std::string&> OnAuthResponse;
    static inline Game::Static<std::vector<InstanceInfo>> last_instances;
    static inline Game::StaticEvent<> OnInstancesAction;
    static inline Game::Static<ConnectionInfoPacket> lastConnectionInfoPacket;
    static inline Game::StaticEvent<> OnConnectionInfoAction;
    static inline Game::StaticEvent<const AccountDataResponsePacket&> OnAccountData;

    /// Connects and signs in. Does nothing if there is a connection. A handler of OnConnectionFailed may
    /// call this, too: then it connects in the next frame.
    void Connect();
    static void SendInstances(const std::vector<InstanceInfo>& instances);
    static int32_t Ping();  ///< milliseconds, one way; 0 without a connection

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
    bool isReturning = false;  ///< whether the client is signing in again after a lost connection
    /// Whether a connection is being closed, or handlers are being notified that one begins or has ended.
    /// Connect() then waits until the frame after that.
    bool isEnding = false;
    /// Connect() was called while isEnding was set, so the client connects in the next frame.
    bool connectsAgain = false;
    platform::ScopedConnection connected, disconnected;
};

}  // namespace MasterServer
